namespace Vexil.framework;

public enum BindingConstraintType
{
    /// <summary>A new element replaces the one before.</summary>
    ONE,

    /// <summary>Elements add up.</summary>
    MANY,

    /// <summary>Like <see cref="MANY"/>, for values that are handed out in turn.</summary>
    POOL,
}

/// <summary>One side of a binding: its keys, its values or its name.</summary>
public sealed class SemiBinding(BindingConstraintType constraint)
{
    private object?[] objectValue = [];

    public BindingConstraintType Constraint { get; } = constraint;

    /// <summary>An element that is there already is not added again.</summary>
    public bool UniqueValues { get; set; } = true;

    public IReadOnlyList<object?> All => objectValue;

    /// <summary>The first element, or null.</summary>
    public object? Value => objectValue.Length > 0 ? objectValue[0] : null;

    public void Add(object? element)
    {
        if (Constraint == BindingConstraintType.ONE)
            objectValue = [element];
        else if (!UniqueValues || !objectValue.Contains(element))
            objectValue = [.. objectValue, element];
    }

    public void Remove(object? element) => objectValue = [.. objectValue.Where(other => !Equals(other, element))];
}
