using Thornmaw.Engine;

namespace Vexil.extensions.mediation;

/// <summary>Something on the screen that takes part in a context.</summary>
public interface IView
{
    bool Enabled { get; }

    SceneObject SceneObject { get; }
}

/// <summary>The logic behind a view.</summary>
public interface IMediator
{
    /// <summary>Runs before anything has been injected.</summary>
    void PreRegister();

    void Register();

    void Remove();

    void OnEnabled();

    void OnDisabled();
}

/// <summary>What happened to a view.</summary>
public enum MediationEvent
{
    AWAKE,
    DESTROYED,
    ENABLED,
    DISABLED,
}

public enum MediationExceptionType
{
    MEDIATOR_VIEW_STACK_OVERFLOW,
    NULL_MEDIATOR,
    VIEW_NOT_ASSIGNABLE,
}

/// <summary>A view and its mediators do not fit.</summary>
public sealed class MediationException(MediationExceptionType type, string message) : Exception(message)
{
    public MediationExceptionType Type { get; } = type;
}
