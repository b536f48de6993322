namespace ZindleTools.API;

/// <summary>Names of types as files hold them: "Namespace.Class, Module".</summary>
internal static class StoredTypeNames
{
    private static readonly string[] Details = [", Version=", ", Culture=", ", PublicKeyToken="];

    private static readonly Dictionary<string, Type> Known = [];

    public static string Shorten(string name)
    {
        foreach (var detail in Details)
            if (name.IndexOf(detail, StringComparison.Ordinal) is >= 0 and var start)
                name = name[..start];
        return name;
    }

    /// <summary>
    /// Looks only into modules that are loaded already, because a name may come from a downloaded file and must not be able to
    /// load code. Without a module, all of them are searched.
    /// </summary>
    public static Type? Find(string name)
    {
        if (name.Length == 0)
            return null;
        if (Known.TryGetValue(name, out var known))
            return known;
        var parts = Shorten(name).Split(", ");
        foreach (var module in AppDomain.CurrentDomain.GetAssemblies())
        {
            if (parts.Length > 1 && module.GetName().Name != parts[1])
                continue;
            if (module.GetType(parts[0]) is { } type)
                return Known[name] = type;
        }
        return null;
    }
}
