using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>What a sound is, for volume and mix.</summary>
public enum AudioChannel
{
    GamePlay = 0,
    UI = 1,
    Music1 = 2,
    Music2 = 3,
}

/// <summary>The sound sources of a scene or of the local hero.</summary>
public sealed class AudioMapper : Behaviour;
