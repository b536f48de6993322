using Corvane.Bloomet.Context;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Offers the realtime database to all contexts, and starts it when account and title data are there.</summary>
public sealed class RealtimeDatabaseContextPlugin : ContextPlugin
{
    private RealtimeDatabaseService? service;

    public override Promise BindComponents(StandardContext context)
    {
        service = new RealtimeDatabaseService(context.InjectionBinder.GetInstance<ServerConnection>().Client.Database.Root);
        context.InjectionBinder.Bind<IRealtimeDatabaseService>().ToValue(service).CrossContext();
        return base.BindComponents(context);
    }

    public override Promise AfterBind(StandardContext context)
    {
        var database = (RealtimeDatabaseService)context.InjectionBinder.GetInstance<IRealtimeDatabaseService>();
        var account = database.PlayerAccountData;
        Promise.All(account.PromiseLoaded, database.TitleData.PromiseLoaded)
            .Then(database.SetupEventListeners)
            .Done(database.OnRealtimeDatabaseReady.Resolve, database.OnRealtimeDatabaseReady.Reject);
        this.Listen<EventOnGameEnded>(_ => database.ReceivedMatchId(null));
        Listen(database.TitleData.OnTitleDataLoaded, database.FollowSeason);
        Listen(account.OnUserAccountInfoChanged, () =>
        {
            // A sign-in of another kind may have opened another account.
            if (!database.IsReady || database.LocalPlayerReference!.BackendId == account.BackendId)
                return;
            database.RemoveEventListeners();
            database.SetupEventListeners();
        });
        return base.AfterBind(context);
    }

    public override void UnbindComponents(StandardContext context)
    {
        context.InjectionBinder.Unbind<IRealtimeDatabaseService>();
        service?.RemoveEventListeners();
    }

    protected override void OnFrame() => service?.RunActions();
}
