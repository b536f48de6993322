using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>A way of drawing a surface, known by name, with the properties that its materials can set.</summary>
public sealed class Shader : DataAsset
{
    private static readonly Dictionary<string, Shader> Known = [];

    private readonly Dictionary<int, Vector4> _values = [];
    private readonly HashSet<int> _textures = [];
    private readonly Dictionary<string, string> _tags = [];

    private Shader(string name) => Name = name;

    /// <summary>
    /// Sculpted figures and things: light in two steps, a rim light and an ink line. A <see cref="MatCap"/>, if they have one, is
    /// blended with that light. They crumble away as their colour loses its opacity.
    /// </summary>
    public static Shader Body { get; } = Figure("Body");

    /// <summary>Like <see cref="Body"/>, with the <see cref="MatCap"/> laid brightly over it: for flashes and targets.</summary>
    public static Shader Highlight { get; } = Figure("Highlight");

    /// <summary>A skin of light, clear in the middle and bright at the rim: shields, domes and beams.</summary>
    public static Shader Field { get; } = Make("Field").With("_Color", Vector4.One).With("_Brightness", Vector4.One);

    /// <summary>Blades that bend in the wind and away from feet.</summary>
    public static Shader Grass { get; } = Make("Grass").With("_Color", Vector4.One).With("_Brightness", Vector4.One);

    /// <summary>Ground painted from its map. Its fog of war needs a <see cref="MaximumDetail"/> of at least 300.</summary>
    public static Shader Ground { get; } = Make("Ground").With("_Color", Vector4.One).With("_Direction", new(1, 0, 0, 0));

    public static Shader Water { get; } = Make("Water").With("_Color", Vector4.One).With("_Direction", new(1, 0, 0, 0));

    /// <summary>Pictures and particles that cover what is behind them.</summary>
    public static Shader Blend { get; } = Make("Blend").With("_Color", Vector4.One).With("_Direction", Vector4.Zero).WithTexture("_MainTex");

    /// <summary>Pictures and particles that add light.</summary>
    public static Shader Glow { get; } = Make("Glow").With("_Color", Vector4.One).With("_Direction", Vector4.Zero).WithTexture("_MainTex");

    /// <summary>Writes white where a material with a matching tag is seen.</summary>
    public static Shader OutlineMask { get; } = Make("Image Effects/Replacement/Mask").With("_Color", Vector4.One).WithTag("Mask", "Enable");

    /// <summary>Passes that widen and blur an outline and lay it over a picture.</summary>
    public static Shader Outline { get; } = Make("Image Effects/Post Processed Outline").With("_Color", Vector4.One)
        .With("_Dilate", Vector4.One).With("_BlurSize", Vector4.One).WithTexture("_SceneTex").WithTexture("_MaskTex");

    /// <summary>The highest level of detail that is drawn: 299 leaves the fog of war out, 301 keeps it.</summary>
    public int MaximumDetail { get; set; } = int.MaxValue;

    /// <summary>The shader of that name, or nothing.</summary>
    public static Shader? Find(string name) => Known.GetValueOrDefault(name);

    internal static Shader Parse(string name) =>
        Find(name) ?? throw new FormatException($"there is no shader '{name}', only {string.Join(", ", Known.Keys)}");

    public bool HasValue(int property) => _values.ContainsKey(property);

    public bool HasTexture(int property) => _textures.Contains(property);

    public Vector4 DefaultOf(int property) => _values.GetValueOrDefault(property);

    /// <summary>The value of a tag that materials must share to be drawn with this shader in place of their own.</summary>
    public string TagValue(string tag) => _tags.GetValueOrDefault(tag, "");

    private static Shader Make(string name) => Known[name] = new Shader(name);

    private static Shader Figure(string name) =>
        Make(name).With("_Color", Vector4.One).With("_Brightness", Vector4.One).With("_Ink", Vector4.One).WithTexture("_MatCap");

    private Shader With(string property, Vector4 value)
    {
        _values[ShaderProperty.Id(property)] = value;
        return this;
    }

    private Shader WithTag(string tag, string value)
    {
        _tags[tag] = value;
        return this;
    }

    private Shader WithTexture(string property)
    {
        _textures.Add(ShaderProperty.Id(property));
        return this;
    }
}
