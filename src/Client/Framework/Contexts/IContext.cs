using Thornmaw.Engine;
using Vexil.extensions.mediation;

namespace Vexil.extensions.context;

/// <summary>Bindings, views and mediators that belong together.</summary>
public interface IContext
{
    /// <summary>Creates the core components, then has every plugin add its bindings.</summary>
    Promise Start();

    /// <summary>Begins the context's work, once everything is bound.</summary>
    Promise Launch();

    /// <summary>Gives another context the bindings that all contexts share.</summary>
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

    /// <summary>Resolves when the context can take views.</summary>
    Promise OnContextReady { get; }
}

/// <summary>The names of the bindings that every context has.</summary>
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
