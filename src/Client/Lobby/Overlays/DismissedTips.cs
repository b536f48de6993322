using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The tips that a player has skipped. They don't come back after the next start, but may with the next battle.</summary>
internal static class DismissedTips
{
    /// <param name="occasion">Where the player stands: the tip stays away for as long as that is the same.</param>
    public static void Add(string occasion, SceneObject tip) => Preferences.SetString(KeyOf(tip), occasion);

    public static bool Has(string occasion, SceneObject tip) => Preferences.GetString(KeyOf(tip)) == occasion;

    public static string OccasionOf(PlayerAccountData account) => $"{account.BackendId} {account.GamesPlayed}";

    private static string KeyOf(SceneObject tip) => $"Dismissed tip: {tip.Name}";
}
