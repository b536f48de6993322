using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>A particle system and one trait of it that has variants.</summary>
[Storable]
public sealed class SystemProfilePair
{
    public ParticleSystem? particleSystem;
    public FXParticleProfile? profileAsset;

    public void ApplyProfile(string profile)
    {
        if (particleSystem != null)
            profileAsset?.ApplyProfile(particleSystem, profile);
    }
}

/// <summary>An effect of several particle systems that comes in sizes and colours.</summary>
public sealed class ParticleFXController : Behaviour
{
    public SystemProfilePair[] pairs = [];

    [Stored] private string m_sizeProfile = "";
    [Stored] private string m_colorProfile = "";
    private bool isDirty = true;

    public string SizeProfile
    {
        get => m_sizeProfile;
        set => Change(ref m_sizeProfile, value);
    }

    public string ColorProfile
    {
        get => m_colorProfile;
        set => Change(ref m_colorProfile, value);
    }

    public void ApplyChanges()
    {
        foreach (var pair in pairs)
            pair.ApplyProfile(pair.profileAsset is FXParticleSizeProfile ? m_sizeProfile : m_colorProfile);
        isDirty = false;
    }

    protected override void OnEnabled()
    {
        if (isDirty)
            ApplyChanges();
    }

    private void Change(ref string profile, string value)
    {
        if (profile == value)
            return;
        profile = value;
        isDirty = true;
        if (IsActiveAndEnabled)
            ApplyChanges();
    }
}
