using Corvane.Bloomet.Context;
using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Offers signing in to all contexts.</summary>
public sealed class BackendManagerContextPlugin : ContextPlugin
{
    [Stored] public BackendManager BackendManager { get; } = new();

    /// <summary>Everything: a sign-in is complete only when account and title data are there.</summary>
    public InfoRequestParameters GetPlayerCombinedInfoRequestParams { get; } = new()
    {
        GetPlayerProfile = true,
        GetPlayerStatistics = true,
        GetTitleData = true,
        GetUserAccountInfo = true,
        GetUserData = true,
        GetUserInventory = true,
        GetUserVirtualCurrency = true,
    };

    public override Promise BindComponents(StandardContext context)
    {
        var binder = context.InjectionBinder;
        binder.Bind<FacebookUtils>().ToValue(new FacebookUtils()).CrossContext();
        binder.Bind<BackendManager>().ToValue(BackendManager).CrossContext();
        binder.Bind<BackendAuthService>().ToValue(BackendAuthService.Instance).CrossContext();
        binder.Bind<InfoRequestParameters>().ToValue(GetPlayerCombinedInfoRequestParams).CrossContext();
        return base.BindComponents(context);
    }

    public override Promise AfterBind(StandardContext context)
    {
        // Requested here, so that it and its dependencies are injected from the main context, and set their static instances.
        context.InjectionBinder.GetInstance<FacebookUtils>();
        var connection = context.InjectionBinder.GetInstance<ServerConnection>();
        Listen(connection.OnReconnected, BackendManager.CatchUp);
        Listen(connection.OnClosing, context.InjectionBinder.GetInstance<PlayerAccountData>().SaveEditedLoadout);
        return base.AfterBind(context);
    }

    public override void UnbindComponents(StandardContext context)
    {
        context.InjectionBinder.Unbind<FacebookUtils>();
        context.InjectionBinder.Unbind<BackendManager>();
        context.InjectionBinder.Unbind<BackendAuthService>();
        context.InjectionBinder.Unbind<InfoRequestParameters>();
    }

    protected override void OnFrame() => BackendManager.Update();
}
