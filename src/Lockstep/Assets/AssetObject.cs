namespace Thornmaw.Lockstep;

/// <summary>A piece of content that ticks read. It doesn't change while a match runs.</summary>
public abstract class AssetObject
{
    /// <summary>The number by which frames refer to it; 0 until a database holds it.</summary>
    public int Id { get; internal set; }

    /// <summary>The lasting name by which other content and start configurations refer to it.</summary>
    public string Guid { get; set; } = "";

    public string Name { get; set; } = "";

    /// <summary>Called when all assets are in the database and can be looked up, and again after some of them were replaced.</summary>
    public virtual void Loaded() { }

    public override string ToString() => $"{GetType().Name} '{Name}'";
}
