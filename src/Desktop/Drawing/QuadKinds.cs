using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>Numbers the things that the quad shader draws: first the particle looks, then the ribbon, then the ground marks.</summary>
internal static class QuadKinds
{
    public static int Ribbon { get; } = Enum.GetValues<ParticleLook>().Length;

    /// <summary>The same numbers as preprocessor definitions, such as "PARTICLE_FLAME 8".</summary>
    public static string[] Defines =>
    [
        .. Enum.GetValues<ParticleLook>().Select(static look => $"PARTICLE_{look} {Of(look)}".ToUpperInvariant()),
        $"RIBBON {Ribbon}",
        .. Enum.GetValues<GroundMark>().Select(static mark => $"MARK_{mark} {Of(mark)}".ToUpperInvariant()),
    ];

    public static int Of(ParticleLook look) => (int)look;

    public static int Of(GroundMark mark) => Ribbon + 1 + (int)mark;
}
