using Corvane.Bloomet.Context;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Offers the one settings screen to the menu and to every match.</summary>
public sealed class SettingsScreenContextPlugin : ContextPlugin
{
    public const string ScreenName = "SettingsScreen";

    public SceneObject? SettingsScreen;

    public override Promise BindComponents(StandardContext context)
    {
        var binder = context.InjectionBinder;
        binder.Bind<SceneObject>().ToValue(SettingsScreen).ToName(ScreenName).CrossContext();
        binder.Bind<SettingsScreenController>().ToSingleton().CrossContext();
        binder.Bind<SettingsScreenVisible>().ToSingleton().CrossContext();
        binder.Bind<SettingsScreenState>().ToValue(new SettingsScreenState { NotchState = IOSNotchToggle.StoredValue }).CrossContext();
        context.MediationBinder!.Bind<SettingsScreenView>().To<SettingsScreenMediator>();
        return base.BindComponents(context);
    }

    public override void UnbindComponents(StandardContext context)
    {
        var binder = context.InjectionBinder;
        binder.Unbind<SceneObject>(ScreenName);
        binder.Unbind<SettingsScreenController>();
        binder.Unbind<SettingsScreenVisible>();
        binder.Unbind<SettingsScreenState>();
        context.MediationBinder!.Unbind<SettingsScreenView>();
    }
}
