using Corvane.Bloomet.Context;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Offers the relay's events, squads and matchmaking to all contexts.</summary>
public sealed class MenuRelayManagerContextPlugin : ContextPlugin
{
    public MenuRelayManager? MenuRelayManager;

    public override Promise BindComponents(StandardContext context)
    {
        var binder = context.InjectionBinder;
        var squads = new SquadService();
        MenuRelayManager!.Follow(MatchServices.Relay!);
        binder.Bind<RelayUtils>().ToSingleton().CrossContext();
        binder.Bind<SeatReturn>().ToSingleton().CrossContext();
        binder.Bind<MatchExit>().ToSingleton().CrossContext();
        binder.Bind<MenuRelayManager>().ToValue(MenuRelayManager).CrossContext();
        binder.Bind<ISquadService>().ToValue(squads).CrossContext();
        binder.Bind<ISquadLeaderService>().ToValue(squads).CrossContext();
        binder.Bind<ISquadInviteService>().ToValue(squads).CrossContext();
        binder.Bind<MatchMakingService>().ToSingleton().CrossContext();
        binder.Bind<LockstepGameService>().ToSingleton().CrossContext();
        return base.BindComponents(context);
    }

    public override void Launch(StandardContext context)
    {
        var matchmaking = context.InjectionBinder.GetInstance<MatchMakingService>();
        Listen(matchmaking.RealtimeDatabaseService.OnObservedMatchFound, matchmaking.MatchForSpectator);
        // Connects once after the sign-in, only to learn the relay's region, which matchmaking needs before it connects itself.
        matchmaking.RelayUtils.ConnectToRelay(null, MenuRelayManager!.Relay.Disconnect);
    }

    public override void UnbindComponents(StandardContext context)
    {
        var binder = context.InjectionBinder;
        binder.Unbind<RelayUtils>();
        binder.Unbind<SeatReturn>();
        binder.Unbind<MatchExit>();
        binder.Unbind<MenuRelayManager>();
        binder.Unbind<ISquadService>();
        binder.Unbind<ISquadLeaderService>();
        binder.Unbind<ISquadInviteService>();
        binder.Unbind<MatchMakingService>();
        binder.Unbind<LockstepGameService>();
    }
}
