namespace Vexil.framework;

public enum BinderExceptionType
{
    CONFLICT_IN_BINDER,
}

/// <summary>Bindings contradict each other.</summary>
public sealed class BinderException(BinderExceptionType type, string message) : Exception(message)
{
    public BinderExceptionType Type { get; } = type;
}
