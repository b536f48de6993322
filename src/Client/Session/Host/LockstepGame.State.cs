using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

// What the rest of the client reads of the running match.
public sealed partial class LockstepGame
{
    static LockstepGame() => GameLoop.WasReset += static () =>
    {
        ClearState();
        IsSpectator = false;
        SimulationEvents.ClearListeners();
    };

    /// <summary>The newest frame; while events are delivered, the one that raised them.</summary>
    public static Frame? Frame { get; private set; }

    public static Frame? FramePredicted { get; private set; }

    /// <summary>The frame before the newest one.</summary>
    public static Frame? FramePredictedPrevious { get; private set; }

    /// <summary>The newest frame that can no longer change.</summary>
    public static Frame? FrameVerified { get; private set; }

    /// <summary>How far the time has advanced from the newest frame to the next, from 0 to 1. Exactly 0 or 1 while catching up.</summary>
    public static float FrameInterpolationFactor { get; private set; }

    /// <summary>The seats that this client plays.</summary>
    public static PlayerRef[]? LocalPlayers { get; private set; }

    public static RuntimeConfig? RuntimeConfig { get; private set; }
    public static SimulationConfig? SimulationConfig { get; private set; }

    public static Func<RelayPlayer?, PlayerRef>? RelayPlayerToLockstepPlayer { get; private set; }
    public static Func<PlayerRef, RelayPlayer?>? LockstepPlayerToRelayPlayer { get; private set; }

    public static bool IsReplay { get; private set; }

    /// <summary>The player watches somebody else's match.</summary>
    public static bool IsSpectator { get; set; }

    /// <summary>The team of the player who saved the replay that is shown; none in any other match.</summary>
    public static Team ReplayedTeam =>
        RuntimeConfig?.Replay is DeterministicReplayProvider replay && RuntimeConfig.aiPlayers?.ElementAtOrDefault(replay.OwnSeat) is { } keeper
            ? keeper.Team
            : Team.None;

    public static bool IsReplayFinished { get; private set; }
    public static bool RecordReplaysEnabled { get; private set; }

    /// <summary>Raise it to save a replay of the running match. The caller gets the exception if that fails.</summary>
    public static BrakkaAction SaveReplay { get; } = new();

    public static bool Running => Frame != null;
    public static bool WatchingMatch => IsReplay || IsSpectator;

    /// <summary>Whether the seat is played on this machine.</summary>
    public static bool IsLocalPlayer(PlayerRef seat)
    {
        if (!seat.IsValid || WatchingMatch || RuntimeConfig is not { } config)
            return false;
        if (config.GameMode == GameMode.Local)
            return seat == 0;
        return config.Players is { } players && players.ElementAtOrDefault(seat) is { actorID: > 0 } player
            && player.actorID == MatchServices.Relay?.LocalPlayer.ActorNumber;
    }

    private static void ClearState()
    {
        (Frame, FramePredicted, FramePredictedPrevious, FrameVerified) = (null, null, null, null);
        (LocalPlayers, RuntimeConfig, SimulationConfig) = (null, null, null);
        (RelayPlayerToLockstepPlayer, LockstepPlayerToRelayPlayer) = (null, null);
        (IsReplay, IsReplayFinished, FrameInterpolationFactor) = (false, false, 0);
    }
}
