using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>A shader with its settings. Renderers may share one, or each have a copy of their own.</summary>
public sealed class Material : DataAsset
{
    private readonly Dictionary<int, Vector4> _values = [];
    private readonly Dictionary<int, Texture?> _textures = [];
    private Dictionary<string, string>? _tags;

    public Material() : this(Shader.Body) { }

    public Material(Shader shader) => Shader = shader;

    public Material(Material original)
    {
        Name = original.Name;
        Shader = original.Shader;
        Palette = original.Palette;
        Picture = original.Picture;
        TextureOffset = original.TextureOffset;
        foreach (var (property, value) in original._values)
            _values[property] = value;
        foreach (var (property, texture) in original._textures)
            _textures[property] = texture;
        if (original._tags is not null)
            _tags = new(original._tags);
    }

    /// <summary>Can be exchanged at any time; settings that the new shader has too keep their values.</summary>
    [Stored] public Shader Shader { get; set; }

    [Stored]
    public Color Color
    {
        get => GetColor(ShaderProperty.Color);
        set => SetColor(ShaderProperty.Color, value);
    }

    [Stored]
    public float Brightness
    {
        get => GetFloat(ShaderProperty.Brightness);
        set => SetFloat(ShaderProperty.Brightness, value);
    }

    /// <summary>How thick the line around a figure is; 1 is that of a hero.</summary>
    [Stored]
    public float Ink
    {
        get => GetFloat(ShaderProperty.Ink);
        set => SetFloat(ShaderProperty.Ink, value);
    }

    /// <summary>The picture on the surface, for shaders that show one.</summary>
    [Stored]
    public Sprite? Picture
    {
        get;
        set
        {
            field = value;
            SetTexture(ShaderProperty.MainTexture, value is null ? null : Texture.Of(value));
        }
    }

    /// <summary>The colours that vertices of a sculpted surface refer to; null uses the body's own.</summary>
    public IReadOnlyList<Swatch>? Palette { get; set; }

    /// <summary>Shifts the main texture; 1 is its full width or height.</summary>
    [Stored] public Vector2 TextureOffset { get; set; }

    public bool HasProperty(int property) => Shader.HasValue(property) || Shader.HasTexture(property);

    public bool HasProperty(string property) => HasProperty(ShaderProperty.Id(property));

    public Vector4 GetVector(int property) =>
        _values.TryGetValue(property, out var value) ? value : Shader.DefaultOf(property);

    public void SetVector(int property, Vector4 value) => _values[property] = value;

    public Color GetColor(int property) => (Color)GetVector(property);

    public void SetColor(int property, Color value) => SetVector(property, (Vector4)value);

    public float GetFloat(int property) => GetVector(property).X;

    public void SetFloat(int property, float value) => SetVector(property, new(value));

    public Texture? GetTexture(int property) => _textures.GetValueOrDefault(property);

    public void SetTexture(int property, Texture? value) => _textures[property] = value;

    public Vector4 GetVector(string property) => GetVector(ShaderProperty.Id(property));

    public void SetVector(string property, Vector4 value) => SetVector(ShaderProperty.Id(property), value);

    public Color GetColor(string property) => GetColor(ShaderProperty.Id(property));

    public void SetColor(string property, Color value) => SetColor(ShaderProperty.Id(property), value);

    public float GetFloat(string property) => GetFloat(ShaderProperty.Id(property));

    public void SetFloat(string property, float value) => SetFloat(ShaderProperty.Id(property), value);

    public Texture? GetTexture(string property) => GetTexture(ShaderProperty.Id(property));

    public void SetTexture(string property, Texture? value) => SetTexture(ShaderProperty.Id(property), value);

    /// <summary>Tags the material for <see cref="Camera.RenderWithShader"/>; an empty value removes the tag.</summary>
    public void SetOverrideTag(string tag, string value)
    {
        if (value == "")
            _tags?.Remove(tag);
        else
            (_tags ??= [])[tag] = value;
    }

    public string GetTag(string tag, string fallback = "") => _tags?.GetValueOrDefault(tag) ?? fallback;
}
