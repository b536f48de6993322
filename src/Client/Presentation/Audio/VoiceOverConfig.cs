using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>One line that a hero says.</summary>
[Storable]
public struct VoiceOverConfig(string voiceId, int priority, float playDelay = 0)
{
    /// <summary>The line's name in the hero's voice pack.</summary>
    public string voiceId = voiceId;

    /// <summary>A line interrupts those of lower priority.</summary>
    public int priority = priority;

    /// <summary>Seconds before it is heard.</summary>
    public float playDelay = playDelay;
}
