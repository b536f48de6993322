using Thornmaw.Engine;
using ZindleTools.Collections;

namespace Thornmaw.Client;

/// <summary>Named variants of one trait of a particle system.</summary>
public abstract class FXParticleProfile : DataAsset
{
    /// <summary>An unknown name changes nothing.</summary>
    public abstract void ApplyProfile(ParticleSystem system, string profile);
}

/// <summary>Factors for the size of particles.</summary>
[Storable]
public sealed class SizeMultipliers : SerializableDictionary<string, float>;

/// <summary>Gradients that particles run through.</summary>
[Storable]
public sealed class ColorGradients : SerializableDictionary<string, Gradient>;

/// <summary>How large particles are.</summary>
public sealed class FXParticleSizeProfile : FXParticleProfile
{
    public SizeMultipliers sizeMultipliers = [];

    public override void ApplyProfile(ParticleSystem system, string profile)
    {
        if (sizeMultipliers.TryGetValue(profile, out var size))
            system.StartSizeMultiplier = size;
    }
}

/// <summary>Which colours particles have.</summary>
public sealed class FXParticleColorProfile : FXParticleProfile
{
    public ColorGradients colorOverLifetimes = [];

    public override void ApplyProfile(ParticleSystem system, string profile)
    {
        if (colorOverLifetimes.TryGetValue(profile, out var colors))
            system.ColorOverLife = colors;
    }
}
