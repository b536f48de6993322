using Thornmaw.Engine;
using Vexil.extensions.mediation;

namespace Vexil.extensions.context;

/// <summary>Bindings, views and mediators that belong together.</summary>
public interface IContext
{
    /// <summary>Makes the core components and lets everybody bind.</summary>
    Promise Start();

    /// <summary>Everything is bound: work begins.</summary>
    Promise Launch();

    /// <summary>Shares what all contexts share with another one.</summary>
    void AddContext(IContext context);

    void RemoveContext(IContext context);

    void AddView(IView view);

    void RemoveView(IView view);

    void EnableView(IView view);

    void DisableView(IView view);

    /// <summary>The object that the context belongs to.</summary>
    SceneObject? GetContextView();
}

/// <summary>The place of a context in a scene.</summary>
public interface IContextView : IView
{
    IContext? Context { get; set; }

    /// <summary>From now on views may join.</summary>
    Promise OnContextReady { get; }
}

/// <summary>Names of what every context binds.</summary>
public enum ContextKeys
{
    CONTEXT,
    CONTEXT_VIEW,
    CONTEXT_DISPATCHER,
    CROSS_CONTEXT_DISPATCHER,
}

public enum ContextEvent
{
    START,
}

[Flags]
public enum ContextStartupFlags
{
    AUTOMATIC = 0,
    MANUAL_MAPPING = 1,
    MANUAL_LAUNCH = 2,
}

public enum ContextExceptionType
{
    NO_CONTEXT_VIEW,
}

/// <summary>A context cannot work the way it was set up.</summary>
public sealed class ContextException(ContextExceptionType type, string message) : Exception(message)
{
    public ContextExceptionType Type { get; } = type;
}
