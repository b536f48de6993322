using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Where the realtime database keeps one player's progress in one season.</summary>
public sealed class PlayerSeasonReference(PlayerReference player, int season)
{
    public DatabaseReference Reference { get; } = player.Reference.Child(FormattableString.Invariant($"Season/{season}"));

    public DatabaseReference ChallengesReference => Reference.Child("Challenges");

    public DatabaseReference RewardsReference => Reference.Child("Rewards");
}
