namespace Thornmaw.Engine;

/// <summary>Finds bodies by name, sculpts each once, and keeps the result on disk for the next run.</summary>
public static class Bodies
{
    /// <summary>The finest meshes hold most of the vertices, and only figures seen up close need them.</summary>
    private const int LazyLevels = 2;

    /// <summary>How many metres the meshes of a body may deviate from the sculpted surface, the finest first.</summary>
    private static readonly float[] Errors = [0.0007f, 0.003f, 0.006f, 0.012f, 0.024f, 0.048f];

    private static readonly Dictionary<string, BodyFile> Known = [];

    private static int _wanted = 1;
    private static int _waiting;

    /// <summary>How much of what <see cref="Prepare"/> has begun is done, from 0 to 1.</summary>
    public static float Prepared => 1 - Volatile.Read(ref _waiting) / (float)_wanted;

    /// <summary>The body from "bodies/NAME.body" in the content folder.</summary>
    public static Body Load(string name)
    {
        if (Known.TryGetValue(name, out var known))
            return known.Body;
        var path = PathOf(name);
        if (!File.Exists(path))
            throw new FileNotFoundException($"There is no body '{name}': {path} is missing.", path);
        var body = Read(path);
        Known[name] = new(body, path) { Written = File.GetLastWriteTimeUtc(path) };
        return body;
    }

    /// <summary>Sculpts, on other threads, all bodies that are not in the cache on disk yet.</summary>
    public static Task Prepare()
    {
        var paths = Directory.GetFiles(Content.PathOf("bodies"), "*.body");
        (_wanted, _waiting) = (paths.Length, paths.Length);
        // Sculpting spreads over all cores by itself, making coarser copies doesn't.
        return Task.Run(() => Parallel.ForEach(paths, new() { MaxDegreeOfParallelism = 4 }, static path =>
        {
            try
            {
                var plan = BodyReader.Read(File.ReadAllText(path), Path.GetFileName(path));
                if (!SculptCache.Has(plan.Text))
                    Surfaces(plan, ..);
            }
            catch (Exception exception) when (exception is IOException or InvalidDataException)
            {
                // The fault is reported when the body itself is loaded.
            }
            finally
            {
                Interlocked.Decrement(ref _waiting);
            }
        }));
    }

    /// <summary>Sculpts a body file, wherever it lies.</summary>
    public static Body Read(string path)
    {
        var text = File.ReadAllText(path);
        return Sculpt(Path.GetFileNameWithoutExtension(path), text, Path.GetFileName(path));
    }

    public static Body Sculpt(string name, string text, string file = "text")
    {
        var plan = BodyReader.Read(text, file);
        // Meshes that are not in the cache on disk have to stay in memory: sculpting them again would halt the game.
        var isKept = SculptCache.Has(plan.Text);
        var eager = isKept ? LazyLevels : 0;
        var surfaces = Surfaces(plan, eager..);
        Mesh? mesh = null;
        for (var i = Errors.Length - 1; i >= 0; i--)
        {
            var level = i..(i + 1);
            Func<(MeshVertex[], ushort[])>? read = isKept ? () => Surfaces(plan, level)[0] : null;
            mesh = i < eager
                ? new Mesh(mesh!, read!) { Name = name, Error = Errors[i], Coarse = mesh }
                : new Mesh(surfaces[i - eager].Vertices, surfaces[i - eager].Indices, read) { Name = name, Error = Errors[i], Coarse = mesh };
            // Keeps only the size of a mesh that can be read again, because a scene shows few of the meshes of most bodies.
            mesh.Release();
        }
        return new Body(name, plan, mesh!);
    }

    /// <summary>Takes over files that were changed since they were loaded. A faulty one is logged and the old body stays.</summary>
    public static void ReloadChanged()
    {
        foreach (var file in Known.Values)
        {
            var (body, path) = file;
            var now = File.GetLastWriteTimeUtc(path);
            if (now == file.Written)
                continue;
            file.Written = now;
            try
            {
                body.Become(Read(path));
                foreach (var renderer in Renderer.All)
                    if (renderer is MeshRenderer wearer && wearer.Body == body)
                        wearer.Show(body, wearer.Skin);
            }
            catch (Exception exception) when (exception is IOException or InvalidDataException)
            {
                Log.Warning(exception.Message);
            }
        }
    }

    /// <summary>The surfaces from the cache or newly sculpted, the finest first.</summary>
    private static (MeshVertex[] Vertices, ushort[] Indices)[] Surfaces(BodyPlan plan, Range levels) => SculptCache.Get(plan.Text, levels, () =>
    {
        var (vertices, indices) = Sculptor.Sculpt(plan);
        return [.. Errors.Select(new Simplifier(vertices, indices).Reduce)];
    });

    internal static void Reset() => Known.Clear();

    internal static string PathOf(string name) => Content.PathOf($"bodies/{name}.body");

    private sealed record BodyFile(Body Body, string Path)
    {
        public DateTime Written { get; set; }
    }
}
