using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Notes what the player's hero does in matches that count for challenges.</summary>
internal static unsafe class PlayerTelemetry
{
    public static bool Counts(EntityRef hero)
    {
        if (LockstepGame.Frame is not { RuntimeConfig.hasChallengeProgress: true } frame)
            return false;
        var character = frame.GetCharacter(hero);
        return character != null && LockstepGame.IsLocalPlayer(character->Player);
    }

    public static void Write(string name, params (string Key, object? Value)[] body)
    {
        var all = body.ToDictionary(pair => pair.Key, pair => pair.Value);
        all["gameTime"] = LockstepGame.Frame!.Global->GameController.GameTimer.AsFloat;
        MatchServices.Telemetry?.WritePlayerEvent(name, all);
    }
}
