namespace Thornmaw.Engine;

/// <summary>Lifts the fog around an object, for one faction, while it is registered.</summary>
public sealed class FogRevealer(float visionRange, int faction, float upVision, SceneObject followed)
{
    /// <summary>Metres.</summary>
    public float VisionRange { get; set; } = visionRange;

    public int Faction { get; set; } = faction;

    /// <summary>How far it sees beyond its range, as from a hill.</summary>
    public float UpVision { get; set; } = upVision;

    public SceneObject Followed { get; } = followed;

    /// <summary>Registering twice, or taking away what is not there, does nothing.</summary>
    public void Register() => FogOfWar.Register(this);

    public void Unregister() => FogOfWar.Unregister(this);
}
