using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The mixers whose volume players can set.</summary>
public enum MixerKind
{
    Music,
    Effects,
    Interface,
}

/// <summary>The game's mixers, and which of them each sound goes through.</summary>
public static class Mixers
{
    private static readonly AudioMixer[] All =
    [
        new("Music", "Music1", "Music2"),
        new("Effects", "Fight"),
        new("Interface", "Interface"),
    ];

    public static AudioGroup Effects { get; } = Of(MixerKind.Effects).Group("Fight");

    /// <summary>The usual mix.</summary>
    public static MixerSnapshot Calm { get; } = Of(MixerKind.Music).AddSnapshot("Calm", ("Music1", 0.7f), ("Music2", 0.9f));

    /// <summary>The music is quieter, for something on the second channel.</summary>
    public static MixerSnapshot Announcing { get; } = Of(MixerKind.Music).AddSnapshot("Announcing", ("Music1", 0.12f), ("Music2", 0.9f));

    public static AudioMixer Of(MixerKind kind) => All[(int)kind];

    public static AudioGroup Of(AudioChannel channel) => channel switch
    {
        AudioChannel.Music1 or AudioChannel.Music2 => Of(MixerKind.Music).Group(channel.ToString()),
        AudioChannel.UI => Of(MixerKind.Interface).Group("Interface"),
        _ => Effects,
    };

    /// <summary>Sends every source through a mixer from the first scene on: the one of the channel that it names, or else the effects'.</summary>
    [ModuleInitializer]
    [SuppressMessage("Usage", "CA2255", Justification = "The splash sounds before any service has booted.")]
    internal static void RouteAllSources() => AudioSource.FindGroup = static name =>
        name == "" ? Effects
        : Enum.TryParse<AudioChannel>(name, out var channel) && Enum.IsDefined(channel) ? Of(channel)
        : throw new FormatException($"there is no group '{name}'; there are {string.Join(", ", Enum.GetNames<AudioChannel>())}");
}
