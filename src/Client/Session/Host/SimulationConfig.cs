using Thornmaw.Engine;
using Thornmaw.Lockstep;

namespace Thornmaw.Client;

/// <summary>How matches are simulated on this machine.</summary>
public sealed class SimulationConfig
{
    public SessionSettings Session { get; init; } = new();

    /// <summary>Whether the match itself opens the scene that is named like its map.</summary>
    public bool LoadSceneFromMap { get; init; }

    /// <summary>The settings for a kind of match. One without other players pauses with the game.</summary>
    public static SimulationConfig For(GameMode mode, bool loadSceneFromMap = true) => new()
    {
        Session = mode == GameMode.Multiplayer ? new() { Time = Clock.Real } : new() { Time = new FrameTime() },
        LoadSceneFromMap = loadSceneFromMap,
    };
}
