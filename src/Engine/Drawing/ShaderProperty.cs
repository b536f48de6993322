namespace Thornmaw.Engine;

/// <summary>Turns property names of shaders into numbers once, so that no frame has to compare strings.</summary>
public static class ShaderProperty
{
    private static readonly Dictionary<string, int> Ids = [];
    private static readonly List<string> Names = [];

    public static readonly int Color = Id("_Color");
    public static readonly int Brightness = Id("_Brightness");
    public static readonly int Ink = Id("_Ink");
    public static readonly int MatCap = Id("_MatCap");
    public static readonly int MainTexture = Id("_MainTex");
    public static readonly int Direction = Id("_Direction");

    /// <summary>The number of a name; never negative, the same for the whole run.</summary>
    public static int Id(string name)
    {
        if (Ids.TryGetValue(name, out var id))
            return id;
        Names.Add(name);
        return Ids[name] = Names.Count - 1;
    }

    public static string NameOf(int id) => Names[id];
}
