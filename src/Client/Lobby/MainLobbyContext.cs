using Corvane.Bloomet.Context;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Wires the screens, named objects and signals of the menu.</summary>
public sealed class MainLobbyContext : ContextPlugin
{
    public MenuCharacterVisualizer? Visualizer;

    public override Promise BindComponents(StandardContext context)
    {
        // The chest's overlay is in another scene, which outlives the menu, so the menu's files can't refer to it.
        var chest = Objects.FindAll<ChestRewardView>(includeInactive: true).FirstOrDefault();
        context.InjectionBinder.Bind<SceneObject>().ToValue(chest?.ChestRewardVisual).ToName("ChestRewardVisual");
        context.InjectionBinder.Bind<SceneObject>().ToValue(chest?.ChestRewardInfo).ToName("ChestRewardInfo");
        context.InjectionBinder.Bind<MenuCharacterVisualizer>().ToValue(Visualizer).ToName("Visualizer");

        var mediation = context.MediationBinder!;
        mediation.Bind<StoreHeroPurchasePreview>().To<StoreHeroPurchasePreviewMediator>();
        mediation.Bind<MenuCharacterVisualizer>().To<MenuCharacterVisualizerMediator>();
        mediation.Bind<RegisterPlayerScreenView>().To<RegisterPlayerScreenMediator>();
        mediation.Bind<HeaderView>().To<HeaderMediator>();
        mediation.Bind<MainLobbyView>().To<BattleEntryMediator>().To<MainLobbyMediator>().To<DirectMatchesMediator>();
        mediation.Bind<RewardChestMechanic>().To<RewardChestMediator>();
        mediation.Bind<DailyChestMechanic>().To<DailyChestMediator>();
        mediation.Bind<MatchMakingView>().To<MatchMakingMediator>();
        mediation.Bind<PlayerMatchupStateView>().To<PlayerMatchupStateMediator>();
        mediation.Bind<ProfileView>().To<ProfileMediator>();
        mediation.Bind<StoreView>().To<StoreMediator>();
        mediation.Bind<AdsView>().To<AdMediator>();
        mediation.Bind<FriendsListView>().To<FriendsListMediator>();
        mediation.Bind<MissionsView>().To<MissionsMediator>();
        mediation.Bind<TierProgressScreenView>().To<TierProgressScreenMediator>();
        mediation.Bind<ChallengesView>().To<ChallengesMediator>();
        mediation.Bind<BattlePassView>().To<BattlePassMediator>();
        mediation.Bind<LoadoutView>().To<LoadoutMediator>();
        mediation.Bind<SeasonPassMenuWidgetView>().To<SeasonPassMenuWidgetMediator>();

        context.CommandBinder.Bind<MatchSelectedSignal>();
        context.CommandBinder.Bind<ReplaySelectedSignal>();
        context.CommandBinder.Bind<PositionCharacterSignal>();
        context.CommandBinder.Bind<OfferClickedSignal>();
        return base.BindComponents(context);
    }

    public override void UnbindComponents(StandardContext context)
    {
        context.InjectionBinder.Unbind<SceneObject>("ChestRewardVisual");
        context.InjectionBinder.Unbind<SceneObject>("ChestRewardInfo");
        context.InjectionBinder.Unbind<MenuCharacterVisualizer>("Visualizer");

        var mediation = context.MediationBinder!;
        mediation.Unbind<RegisterPlayerScreenView>();
        mediation.Unbind<HeaderView>();
        mediation.Unbind<MainLobbyView>();
        mediation.Unbind<MatchMakingView>();
        mediation.Unbind<PlayerMatchupStateView>();
        mediation.Unbind<ProfileView>();
        mediation.Unbind<StoreView>();
        mediation.Unbind<AdsView>();
        mediation.Unbind<FriendsListView>();
        mediation.Unbind<MissionsView>();

        context.CommandBinder.Unbind<MatchSelectedSignal>();
        context.CommandBinder.Unbind<ReplaySelectedSignal>();
        context.CommandBinder.Unbind<PositionCharacterSignal>();
        context.CommandBinder.Unbind<OfferClickedSignal>();
    }
}
