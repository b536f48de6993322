using Corvane.Bloomet.Context;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Offers the window manager to all contexts, and the one signal that shows and hides parts of screens.</summary>
public sealed class WindowManagerContext : ContextPlugin
{
    [Stored] public WindowManager WindowManager { get; } = new();

    public override Promise BindComponents(StandardContext context)
    {
        context.MediationBinder!.Bind<WindowView>().To<WindowMediator>();
        context.InjectionBinder.Bind<WindowManager>().ToValue(WindowManager).ToSingleton().CrossContext();
        context.InjectionBinder.Bind<SetElementVisibleSignal>().ToSingleton().CrossContext();
        WindowManager.AddWindowsFromResources();
        return base.BindComponents(context);
    }

    public override void UnbindComponents(StandardContext context)
    {
        context.MediationBinder!.Unbind<WindowView>();
        context.InjectionBinder.Unbind<WindowManager>();
        context.InjectionBinder.Unbind<SetElementVisibleSignal>();
    }
}
