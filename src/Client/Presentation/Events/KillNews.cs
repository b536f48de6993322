using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Tells a new kill from one that was predicted, taken back, and has now happened a few ticks later.</summary>
public sealed class KillNews
{
    /// <summary>Longer than any prediction, and shorter than any respawn.</summary>
    private const float RepeatSeconds = 2;

    private readonly Dictionary<(EntityRef Victim, EntityRef Killer), double> _toldAt = [];

    public bool IsNew(EventOnCharacterDeath death)
    {
        (EntityRef, EntityRef) kill = (death.Character, death.Sender);
        if (_toldAt.TryGetValue(kill, out var time) && Clock.Now - time < RepeatSeconds)
            return false;
        _toldAt[kill] = Clock.Now;
        return true;
    }
}
