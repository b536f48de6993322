namespace Thornmaw.Simulation.Content;

/// <summary>The classes of one kind of part, found by the name that a stored record's enum gives them.</summary>
internal static class NamedParts<TPart>
    where TPart : class
{
    private static readonly Dictionary<string, Type> Classes = typeof(TPart).Assembly.GetTypes()
        .Where(type => type.IsAssignableTo(typeof(TPart)) && !type.IsAbstract)
        .ToDictionary(type => type.Name);

    /// <param name="record">Passed to the constructor of a class that takes it.</param>
    /// <exception cref="InvalidDataException">No class has this name.</exception>
    public static TPart Make(Enum name, object? record = null)
    {
        if (!Classes.TryGetValue(name.ToString(), out var type))
            throw new InvalidDataException($"{name} is no kind of {typeof(TPart).Name}.");
        return (TPart)(type.GetConstructor([]) is { } plain ? plain.Invoke([]) : Activator.CreateInstance(type, record)!);
    }
}
