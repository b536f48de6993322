using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Where the match gets the local player's input. The first one in the scene counts.</summary>
public abstract class LocalInputSource : Behaviour
{
    public static LocalInputSource? Instance { get; private set; }

    /// <summary>What the player does in the next tick. Called once for each tick, sometimes for several in one frame.</summary>
    public abstract (Input Input, InputFlags Flags) PollInput(int player);

    protected override void OnCreated() => Instance = Instance.OrNothing() ?? this;

    protected override void OnDestroyed()
    {
        if (Instance == this)
            Instance = null;
    }
}
