using Thornmaw.Simulation;

namespace Thornmaw.Services;

/// <summary>How a match ended, read from the server's own last frame of it.</summary>
internal sealed record MatchOutcome(Team Winner, int Tick, double Seconds, IReadOnlyList<HeroOutcome> Heroes)
{
    /// <summary>1 won, 0 lost, 0.5 when nobody won.</summary>
    public double ScoreOf(Team team) => Winner == Team.None ? 0.5 : Winner == team ? 1 : 0;
}

/// <summary>One seat's hero at the end of the match.</summary>
/// <param name="WasPlayed">A player has steered it for long enough to have earned what the match brings.</param>
internal sealed record HeroOutcome(int Seat, Team Team, string Skin, InGameStats Stats, bool WasPlayed);

/// <summary>Something that a seat's hero did and that challenges may count.</summary>
/// <param name="Detail">Which ability, camp, structure or hero it was about.</param>
internal readonly record struct Deed(int Seat, string Name, string Detail)
{
    /// <summary>A match was played to its end.</summary>
    public const string CharacterUsed = "characterUsed";
    public const string AbilityUsed = "abilityUsed";
    public const string AbilityUpgraded = "playerUpgradedAbility";
    public const string Kill = "playerKilled";
    public const string Assist = "playerAssist";
    public const string CampCaptured = "campCaptured";
    public const string ObjectiveDestroyed = "objectiveDestroyed";

    public static IReadOnlyList<string> Names { get; } = [CharacterUsed, AbilityUsed, AbilityUpgraded, Kill, Assist, CampCaptured, ObjectiveDestroyed];

    /// <summary>The details that a deed may have; null where it is a skin or an ability of the match's content.</summary>
    public static string[]? DetailsOf(string name) => name switch
    {
        AbilityUpgraded => ["0", "1", "2"],
        CampCaptured =>
            [nameof(CharacterSubType.CampMob), nameof(CharacterSubType.BossMob), nameof(CharacterSubType.Protector), nameof(CharacterSubType.HealthPot)],
        ObjectiveDestroyed => [nameof(CharacterSubType.Gate), nameof(CharacterSubType.ShieldGenerator), nameof(CharacterSubType.Nexus)],
        _ => null,
    };

    /// <summary>A challenge's key is a name, or a name and a detail: "campCaptured:BossMob".</summary>
    public bool CountsFor(string key) => key == Name || key == $"{Name}:{Detail}";
}
