using System.Collections.Concurrent;
using System.Reflection;

namespace Thornmaw.Engine;

/// <summary>The stored members of a class, those of its base classes first. Found once.</summary>
internal sealed class StoredType
{
    private static readonly ConcurrentDictionary<Type, StoredType> Known = [];
    private readonly Dictionary<string, StoredMember> _byName = [];

    private StoredType(Type type)
    {
        Type = type;
        var members = new List<StoredMember>();
        for (var level = type; level is not null && level != typeof(object); level = level.BaseType)
            members.InsertRange(0, Declared(level));
        // An overridden property is declared twice; the lowest one counts.
        Members = [.. members.GroupBy(member => member.Name).Select(same => same.Last())];
        foreach (var member in Members)
            _byName[member.Name] = member;
        foreach (var member in Members)
            foreach (var former in member.FormerNames)
                _byName.TryAdd(former, member);
    }

    public Type Type { get; }

    public IReadOnlyList<StoredMember> Members { get; }

    public static StoredType Of(Type type) => Known.GetOrAdd(type, static type => new(type));

    /// <summary>
    /// Finds a member by its name or a former one. Files may leave out the prefix of a private field and begin with a capital
    /// letter: Title finds _title.
    /// </summary>
    public StoredMember? Find(string name)
    {
        if (_byName.TryGetValue(name, out var exact))
            return exact;
        var alike = Members.Where(member => Plain(member.Name).Equals(Plain(name), StringComparison.OrdinalIgnoreCase)).ToArray();
        return alike.Length == 1 ? alike[0] : null;
    }

    /// <summary>Place of a member among all; unknown names come last.</summary>
    public int IndexOf(string name)
    {
        for (var i = 0; i < Members.Count; i++)
            if (Members[i].Name == name)
                return i;
        return Find(name) is { } member ? IndexOf(member.Name) : int.MaxValue;
    }

    internal static void Forget() => Known.Clear();

    private static string Plain(string name) =>
        name.StartsWith("m_", StringComparison.Ordinal) ? name[2..] : name.TrimStart('_');

    private static IEnumerable<StoredMember> Declared(Type type)
    {
        const BindingFlags own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        foreach (var field in type.GetFields(own).OrderBy(field => field.MetadataToken))
        {
            var marked = field.IsDefined(typeof(StoredAttribute));
            if (!marked && (!field.IsPublic || field.IsDefined(typeof(NotStoredAttribute))))
                continue;
            var form = StoredForm.Of(field.FieldType);
            if (form is null && marked)
                throw CannotStore(type, field.Name, field.FieldType);
            if (form is null || field.IsInitOnly && form.Kind != StoredKind.Nested)
                continue;
            yield return new(field, form);
        }
        foreach (var property in type.GetProperties(own).OrderBy(property => property.MetadataToken))
        {
            if (!property.IsDefined(typeof(StoredAttribute)))
                continue;
            var form = StoredForm.Of(property.PropertyType) ?? throw CannotStore(type, property.Name, property.PropertyType);
            yield return new(property, form);
        }
    }

    private static InvalidOperationException CannotStore(Type owner, string name, Type type) => new(
        $"{owner.Name}.{name} is marked as stored, but files cannot hold a {type.Name}: mark that class as storable, or "
        + "register a text form for it.");
}
