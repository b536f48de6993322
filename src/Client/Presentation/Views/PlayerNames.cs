using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>What the players of a match are called.</summary>
internal static unsafe class PlayerNames
{
    public const string Unknown = "Unknown Player";

    /// <summary>
    /// The player's name at the start of the match, or the present one of a player who is still in the room. A bot that has
    /// taken a player's place is marked as one.
    /// </summary>
    public static string Of(Character* hero)
    {
        if (LockstepGame.RuntimeConfig is not { } config || !hero->Player.IsValid)
            return Unknown;
        var seat = (int)hero->Player;
        if (hero->AICharacterStatus.IsAI && config.aiPlayers?.ElementAtOrDefault(seat) is { actorID: > 0, Username: { } player })
            return $"{player} (bot)";
        var seats = hero->AICharacterStatus.IsAI ? config.aiPlayers ?? config.Players : config.Players;
        return (hero->AICharacterStatus.IsAI ? null : LockstepGame.LockstepPlayerToRelayPlayer?.Invoke(hero->Player)?.Nickname) is { Length: > 0 } nickname
            ? nickname
            : seats?.ElementAtOrDefault(seat)?.Username ?? config.aiPlayers?.ElementAtOrDefault(seat)?.Username ?? Unknown;
    }

    /// <summary>Marks a bot's name for the telemetry.</summary>
    public static string Marked(Character* hero, string name) => hero != null && hero->AICharacterStatus.IsAI ? "BOT " + name : name;
}
