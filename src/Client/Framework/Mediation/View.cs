using Corvane.Bloomet;
using Corvane.Bloomet.Context;
using Thornmaw;
using Thornmaw.Engine;
using Vexil.extensions.context;
using Vexil.extensions.injector;

namespace Vexil.extensions.mediation;

/// <summary>
/// A part of the screen. When it has loaded and its context is ready, the context injects it and adds its mediators; from
/// then on they hear when it is enabled, disabled and destroyed.
/// </summary>
public abstract class View : LoadableHierarchyItem, IView
{
    private IContextView? _parentContextView;

    /// <summary>What a view tells its context.</summary>
    public enum BubbleType
    {
        Loaded,
        Remove,
        Enable,
        Disable,
    }

    /// <summary>The context view on the object or above it, otherwise that of the main context.</summary>
    public IContextView? ParentContextView =>
        _parentContextView ??= SceneObject.GetComponentInParent<IContextView>() ?? Bloomet.Instance.GetMainContext();

    public override void Loaded()
    {
        ScheduleViewEvent(BubbleType.Loaded);
        base.Loaded();
    }

    /// <summary>Tells the context, as soon as the view has loaded and the context is ready. What was scheduled first arrives first.</summary>
    public virtual void ScheduleViewEvent(BubbleType type) => whenLoaded.Then(() =>
    {
        if (ParentContextView is not { } parent)
            return PromiseHelper.Resolved;
        return parent.OnContextReady.Then(() => Tell(parent.Context!, type));
    }).CatchAndDone();

    /// <summary>Called when the properties marked with <c>[Inject]</c> are filled.</summary>
    [PostConstruct]
    protected virtual void OnInjected() { }

    protected override void OnEnabled()
    {
        ScheduleViewEvent(BubbleType.Enable);
        base.OnEnabled();
    }

    protected override void OnDisabled() => ScheduleViewEvent(BubbleType.Disable);

    protected override void OnDestroyed() => ScheduleViewEvent(BubbleType.Remove);

    private void Tell(IContext context, BubbleType type)
    {
        switch (type)
        {
            case BubbleType.Loaded:
                context.AddView(this);
                break;
            case BubbleType.Remove:
                context.RemoveView(this);
                break;
            case BubbleType.Enable:
                context.EnableView(this);
                break;
            case BubbleType.Disable:
                context.DisableView(this);
                break;
            default:
                throw new ArgumentException("BubbleType is unknown.");
        }
    }
}
