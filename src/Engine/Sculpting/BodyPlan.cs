using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>A joint of a body, in its rest pose. Bones without forms serve as points to attach things to.</summary>
public sealed record Bone(string Name, int Parent, Vector3 Position);

/// <summary>A named colour of a body. Finish above 0 glows, below 0 is glossy.</summary>
public readonly record struct Swatch(string Name, Color Color, float Finish);

/// <summary>What a body file says, before it is sculpted.</summary>
internal sealed class BodyPlan
{
    /// <summary>The text of the body file and of the one that it uses. The cache finds sculpted surfaces by it.</summary>
    public string Text { get; set; } = "";

    public int Detail { get; set; } = 72;
    public List<Bone> Bones { get; } = [];
    public List<Form> Forms { get; } = [];
    public List<Swatch> Swatches { get; } = [];

    /// <summary>How many of the colours come from the body that this one uses.</summary>
    public int UsedSwatches { get; set; }

    public Dictionary<string, Swatch[]> Skins { get; } = new(StringComparer.OrdinalIgnoreCase);
}
