using System.Reflection;

namespace Thornmaw.Engine;

/// <summary>The components and data assets that files can name, from all projects of the program.</summary>
internal static class ClassNames
{
    private static readonly HashSet<Assembly> Searched = [];
    private static readonly Dictionary<string, List<Type>> Known = [];
    private static volatile bool _hasNewAssemblies = true;

    static ClassNames() => AppDomain.CurrentDomain.AssemblyLoad += static (_, _) => _hasNewAssemblies = true;

    /// <summary>Finds a class by its name; where two projects use the same one, by its full name.</summary>
    /// <exception cref="FormatException">There is no such class; the message suggests others.</exception>
    public static Type Find(string name, Type kind)
    {
        Search();
        var found = Known.GetValueOrDefault(name, []).FindAll(kind.IsAssignableFrom);
        return found.Count switch
        {
            1 => found[0],
            0 => throw new FormatException($"there is no {Word(kind)} '{name}'{Suggest(name, kind)}"),
            _ => throw new FormatException($"'{name}' may be {string.Join(" or ", found.Select(type => type.FullName))}: write the full name"),
        };
    }

    public static IEnumerable<Type> All(Type kind)
    {
        Search();
        return Known.Values.SelectMany(static types => types).Where(kind.IsAssignableFrom).Distinct();
    }

    public static string NameOf(Type type)
    {
        Search();
        return Known[type.Name].Count == 1 ? type.Name : type.FullName!;
    }

    private static string Word(Type kind) => kind == typeof(Component) ? "component" : "data asset";

    private static string Suggest(string name, Type kind)
    {
        var near = Known.Where(entry => !entry.Key.Contains('.') && entry.Value.Exists(kind.IsAssignableFrom))
            .Select(entry => (entry.Key, Distance: Distance(entry.Key, name)))
            .Where(entry => entry.Distance <= Math.Max(2, name.Length / 3))
            .OrderBy(entry => entry.Distance).ThenBy(entry => entry.Key, StringComparer.Ordinal).Take(3).Select(entry => entry.Key).ToArray();
        return near.Length == 0 ? "" : $"; did you mean {string.Join(", ", near)}?";
    }

    // How many letters must be added, removed or replaced to turn one name into the other.
    private static int Distance(string a, string b)
    {
        var row = Enumerable.Range(0, b.Length + 1).ToArray();
        for (var i = 1; i <= a.Length; i++)
        {
            var diagonal = row[0];
            row[0] = i;
            for (var j = 1; j <= b.Length; j++)
            {
                var replaced = diagonal + (char.ToLowerInvariant(a[i - 1]) == char.ToLowerInvariant(b[j - 1]) ? 0 : 1);
                diagonal = row[j];
                row[j] = Math.Min(replaced, Math.Min(row[j], row[j - 1]) + 1);
            }
        }
        return row[^1];
    }

    // A project that nothing has used yet is not in memory, but files may already name its classes.
    private static void Search()
    {
        // Listing the assemblies for every element of every file would take a quarter of the game's start.
        if (!_hasNewAssemblies)
            return;
        _hasNewAssemblies = false;
        var open = new Stack<Assembly>(AppDomain.CurrentDomain.GetAssemblies().Where(IsOurs));
        while (open.TryPop(out var assembly))
        {
            if (!Searched.Add(assembly))
                continue;
            foreach (var type in assembly.GetTypes())
            {
                if (type.IsAbstract || type.ContainsGenericParameters || !typeof(EngineObject).IsAssignableFrom(type))
                    continue;
                Add(type.Name, type);
                if (type.FullName != type.Name)
                    Add(type.FullName!, type);
            }
            foreach (var name in assembly.GetReferencedAssemblies())
                if (name.Name!.StartsWith("Thornmaw.", StringComparison.Ordinal))
                    open.Push(Assembly.Load(name));
        }

        static bool IsOurs(Assembly assembly) => assembly.GetName().Name!.StartsWith("Thornmaw.", StringComparison.Ordinal);

        static void Add(string name, Type type)
        {
            if (!Known.TryGetValue(name, out var types))
                Known[name] = types = [];
            types.Add(type);
        }
    }
}
