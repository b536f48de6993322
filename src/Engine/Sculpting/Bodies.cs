namespace Thornmaw.Engine;

/// <summary>Finds bodies by name, sculpts each once, and keeps the result on disk for the next run.</summary>
public static class Bodies
{
    private const float Coarseness = 0.55f;

    private static readonly Dictionary<string, BodyFile> Known = [];

    /// <summary>The body from "bodies/NAME.body" in the content folder.</summary>
    public static Body Load(string name)
    {
        if (Known.TryGetValue(name, out var known)) return known.Body;
        var path = PathOf(name);
        if (!File.Exists(path)) throw new FileNotFoundException($"There is no body '{name}': {path} is missing.", path);
        var body = Read(path);
        Known[name] = new(body, path) { Written = File.GetLastWriteTimeUtc(path) };
        return body;
    }

    /// <summary>
    /// Sculpts what is not on disk yet while the player looks at menus. On a new machine the first match would wait for it.
    /// </summary>
    public static Task Prepare() => Task.Run(static () =>
    {
        foreach (var path in Directory.EnumerateFiles(Content.PathOf("bodies"), "*.body"))
        {
            try
            {
                var plan = BodyReader.Read(File.ReadAllText(path), Path.GetFileName(path));
                Surface(plan, 1);
                Surface(plan, Coarseness);
            }
            catch (Exception exception) when (exception is IOException or InvalidDataException)
            {
                // Whoever needs the body hears of it.
            }
        }
    });

    /// <summary>Sculpts a body file, wherever it lies.</summary>
    public static Body Read(string path)
    {
        var text = File.ReadAllText(path);
        return Sculpt(Path.GetFileNameWithoutExtension(path), text, Path.GetFileName(path));
    }

    public static Body Sculpt(string name, string text, string file = "text")
    {
        var plan = BodyReader.Read(text, file);
        return new Body(name, plan, Surface(name, plan, 1)) { Mesh = { Coarse = Surface(name, plan, Coarseness) } };
    }

    /// <summary>Takes over files that were changed since they were loaded. A faulty one is logged and the old body stays.</summary>
    public static void ReloadChanged()
    {
        foreach (var file in Known.Values)
        {
            var (body, path) = file;
            var now = File.GetLastWriteTimeUtc(path);
            if (now == file.Written) continue;
            file.Written = now;
            try
            {
                body.Become(Read(path));
                foreach (var renderer in Renderer.All)
                    if (renderer is MeshRenderer wearer && wearer.Body == body) wearer.Show(body, wearer.Skin);
            }
            catch (Exception exception) when (exception is IOException or InvalidDataException)
            {
                Log.Warning(exception.Message);
            }
        }
    }

    private static Mesh Surface(string name, BodyPlan plan, float fineness)
    {
        var (vertices, indices) = Surface(plan, fineness);
        return new Mesh(vertices, indices) { Name = name };
    }

    private static (MeshVertex[] Vertices, ushort[] Indices) Surface(BodyPlan plan, float fineness) =>
        SculptCache.Get(FormattableString.Invariant($"{fineness}\n{plan.Text}"), () => Sculptor.Sculpt(plan, fineness));

    internal static void Reset() => Known.Clear();

    internal static string PathOf(string name) => Content.PathOf($"bodies/{name}.body");

    private sealed record BodyFile(Body Body, string Path)
    {
        public DateTime Written { get; set; }
    }
}
