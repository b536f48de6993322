namespace Thornmaw.Engine;

/// <summary>
/// References inside a file. "#" is the file's own root, "#Body/Title" a way down from it, "#Title" also any single object
/// of that name; "#./Icon" and "#../Icon" start at the object itself. "Row[1]" is the second child of that name, "[1]" the
/// second of any; ":Text" at the end picks a component.
/// </summary>
internal sealed class ObjectPath(IReadOnlyList<SceneObject> roots, bool isScene)
{
    /// <exception cref="FormatException">The reference leads nowhere; the message says why.</exception>
    public EngineObject Resolve(string reference, SceneObject origin, Type type)
    {
        var (path, component) = Split(reference);
        var found = Follow(path, origin);
        if (component is not null)
        {
            var (name, index) = Indexed(component);
            var alike = found.Components.Where(part => part.GetType() == ClassNames.Find(name, typeof(Component))).ToArray();
            return index < alike.Length ? alike[index] : throw new FormatException($"'{found.Name}' has no {component}");
        }
        if (type.IsAssignableFrom(typeof(SceneObject)))
            return found;
        return found.GetComponent(type) ?? throw new FormatException($"'{found.Name}' has no {type.Name}");
    }

    public SceneObject Follow(string path, SceneObject origin)
    {
        if (path is "#")
            return isScene ? throw new FormatException("a scene has many roots: name one after the '#'") : roots[0];
        var steps = path[1..].Split('/');
        if (steps[0] is "." or "..")
            return Walk(origin, steps) ?? throw Missing(path);
        var fromRoot = isScene ? Walk(roots, steps) : Walk(roots[0], steps);
        if (fromRoot is not null)
            return fromRoot;
        var anywhere = roots.SelectMany(root => root.GetComponentsInChildren<Transform>(includeInactive: true))
            .Where(transform => transform.Name == Indexed(steps[0]).Name)
            .Select(transform => Walk(transform.SceneObject, steps[1..])).OfType<SceneObject>().ToArray();
        return anywhere.Length switch
        {
            1 => anywhere[0],
            0 => throw Missing(path),
            _ => throw new FormatException($"'{path}' fits {anywhere.Length} objects: write the way down from the root"),
        };
    }

    /// <summary>The exact reference to an object or component of this file, or nothing for what lies outside.</summary>
    public string? Describe(EngineObject target)
    {
        if ((target as SceneObject ?? (target as Component)?.SceneObject) is not { } found)
            return null;
        var steps = new Stack<string>();
        var node = found.Transform;
        while (!roots.Contains(node.SceneObject))
        {
            if (node.Parent is null)
                return null;
            steps.Push(Step(node, node.Parent.Children.Select(child => child.SceneObject)));
            node = node.Parent;
        }
        if (isScene)
            steps.Push(Step(node, roots));
        var path = "#" + string.Join("/", steps);
        if (target is not Component component)
            return path;
        var alike = found.Components.Where(part => part.GetType() == target.GetType()).ToList();
        return $"{path}:{ClassNames.NameOf(target.GetType())}{(alike.Count > 1 ? $"[{alike.IndexOf(component)}]" : "")}";
    }

    private static FormatException Missing(string path) => new($"there is no object '{path}' in this file");

    private static (string Path, string? Component) Split(string reference)
    {
        var colon = reference.IndexOf(':');
        return colon < 0 ? (reference, null) : (reference[..colon], reference[(colon + 1)..]);
    }

    private static SceneObject? Walk(SceneObject start, ReadOnlySpan<string> steps)
    {
        var node = start.Transform;
        foreach (var step in steps)
        {
            if (step == ".")
                continue;
            node = step == ".." ? node.Parent : Pick(node.Children.Select(child => child.SceneObject), step)?.Transform;
            if (node is null)
                return null;
        }
        return node.SceneObject;
    }

    private static SceneObject? Walk(IEnumerable<SceneObject> roots, string[] steps) =>
        Pick(roots, steps[0]) is { } root ? Walk(root, steps.AsSpan(1)) : null;

    private static SceneObject? Pick(IEnumerable<SceneObject> siblings, string step)
    {
        var (name, index) = Indexed(step);
        return siblings.Where(sibling => name == "" || sibling.Name == name).ElementAtOrDefault(index);
    }

    private static string Step(Transform node, IEnumerable<SceneObject> siblings)
    {
        var all = siblings.ToList();
        if (node.Name == "" || node.Name is "." or ".." || node.Name.AsSpan().IndexOfAny("/:[#") >= 0)
            return $"[{all.IndexOf(node.SceneObject)}]";
        var alike = all.FindAll(sibling => sibling.Name == node.Name);
        return alike.Count == 1 ? node.Name : $"{node.Name}[{alike.IndexOf(node.SceneObject)}]";
    }

    private static (string Name, int Index) Indexed(string step)
    {
        var bracket = step.IndexOf('[');
        if (bracket < 0)
            return (step, 0);
        return int.TryParse(step.AsSpan(bracket + 1).TrimEnd(']'), out var index)
            ? (step[..bracket], index)
            : throw new FormatException($"'{step}' is no step of a reference: a number belongs between the brackets");
    }
}
