using Thornmaw.Lockstep;

namespace Thornmaw.Client;

/// <summary>How matches are simulated on this machine.</summary>
public sealed class SimulationConfig
{
    public SessionSettings Session { get; init; } = new();

    /// <summary>Whether the match itself opens the scene that is named like its map.</summary>
    public bool LoadSceneFromMap { get; init; }
}
