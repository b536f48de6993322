namespace Thornmaw.Engine;

/// <summary>The place in the world from which sounds are heard. The last listener to be enabled counts.</summary>
public sealed class AudioListener : Behaviour
{
    private static readonly List<AudioListener> Listening = [];

    /// <summary>The active listener, if any.</summary>
    public static AudioListener? Current => Listening.Count == 0 ? null : Listening[^1];

    protected override void OnEnabled() => Listening.Add(this);

    protected override void OnDisabled() => Listening.Remove(this);
}
