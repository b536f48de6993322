using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Reports to the server what the player's hero does, with the time of the match.</summary>
internal static unsafe class PlayerTelemetry
{
    /// <summary>Whether this is the player's hero, in a match that counts for challenges.</summary>
    public static bool Counts(EntityRef hero)
    {
        if (LockstepGame.Frame is not { RuntimeConfig.hasChallengeProgress: true } frame)
            return false;
        var character = frame.GetCharacter(hero);
        return character != null && LockstepGame.IsLocalPlayer(character->Player);
    }

    /// <summary>Adds an event to the next batch, which makes the server check the player's challenges.</summary>
    public static void Enqueue(string name, params (string Key, object? Value)[] body) =>
        TelemetryService.Instance?.EnqueueEvent(new() { Name = name, Payload = Timed([.. body, ("BackendId", BackendAuthService.BackendId)]) });

    /// <summary>Hands an event to the interface, which sends it on in matches that count for challenges.</summary>
    public static void Report(string name, params (string Key, object? Value)[] body) => BrakkaUIMediator.WritePlayerEvent.Invoke(name, Timed(body));

    private static Dictionary<string, object?> Timed((string Key, object? Value)[] body)
    {
        var all = body.ToDictionary();
        all["gameTime"] = LockstepGame.Frame!.Global->GameController.GameTimer.AsFloat;
        return all;
    }
}
