using Corvane.Bloomet.Context;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Wires the screens, named objects and signals of the menu.</summary>
public sealed class MainLobbyContext : ContextPlugin
{
    public MenuCharacterVisualizer? Visualizer;

    public override Promise BindComponents(StandardContext context)
    {
        // The chest's overlay outlives the menu, so no file of the menu can point to it.
        var chest = Objects.FindAll<ChestRewardView>(includeInactive: true).FirstOrDefault();
        context.InjectionBinder.Bind<SceneObject>().ToValue(chest?.ChestRewardVisual).ToName("ChestRewardVisual");
        context.InjectionBinder.Bind<SceneObject>().ToValue(chest?.ChestRewardInfo).ToName("ChestRewardInfo");
        context.InjectionBinder.Bind<MenuCharacterVisualizer>().ToValue(Visualizer).ToName("Visualizer");
        context.MediationBinder!.Bind<MenuCharacterVisualizer>().To<MenuCharacterVisualizerMediator>();
        context.MediationBinder.Bind<RegisterPlayerScreenView>().To<RegisterPlayerScreenMediator>();
        context.MediationBinder.Bind<HeaderView>().To<HeaderMediator>();
        context.MediationBinder.Bind<MainLobbyView>().To<MainLobbyMediator>();
        context.MediationBinder!.Bind<LoadoutView>().To<LoadoutMediator>();
        context.MediationBinder.Bind<RewardChestMechanic>().To<RewardChestMediator>();
        context.MediationBinder.Bind<DailyChestMechanic>().To<DailyChestMediator>();
        context.MediationBinder.Bind<AdsView>().To<AdMediator>();
        context.MediationBinder.Bind<ProfileView>().To<ProfileMediator>();
        context.MediationBinder.Bind<FriendsListView>().To<FriendsListMediator>();
        context.MediationBinder.Bind<TierProgressScreenView>().To<TierProgressScreenMediator>();
        context.CommandBinder.Bind<MatchSelectedSignal>();
        context.CommandBinder.Bind<ReplaySelectedSignal>();
        context.MediationBinder.Bind<StoreView>().To<StoreMediator>();
        context.MediationBinder.Bind<StoreHeroPurchasePreview>().To<StoreHeroPurchasePreviewMediator>();
        context.MediationBinder.Bind<MissionsView>().To<MissionsMediator>();
        context.MediationBinder.Bind<ChallengesView>().To<ChallengesMediator>();
        context.MediationBinder.Bind<BattlePassView>().To<BattlePassMediator>();
        context.MediationBinder.Bind<SeasonPassMenuWidgetView>().To<SeasonPassMenuWidgetMediator>();
        context.CommandBinder.Bind<OfferClickedSignal>();
        context.CommandBinder.Bind<PositionCharacterSignal>();
        context.MediationBinder!.Bind<MatchMakingView>().To<MatchMakingMediator>();
        context.MediationBinder.Bind<PlayerMatchupStateView>().To<PlayerMatchupStateMediator>();
        return base.BindComponents(context);
    }

    public override void UnbindComponents(StandardContext context)
    {
        context.MediationBinder!.Unbind<MatchMakingView>();
        context.MediationBinder.Unbind<PlayerMatchupStateView>();
        context.InjectionBinder.Unbind<SceneObject>("ChestRewardVisual");
        context.InjectionBinder.Unbind<SceneObject>("ChestRewardInfo");
        context.InjectionBinder.Unbind<MenuCharacterVisualizer>("Visualizer");
        context.MediationBinder!.Unbind<RegisterPlayerScreenView>();
        context.MediationBinder.Unbind<HeaderView>();
        context.MediationBinder.Unbind<MainLobbyView>();
        context.MediationBinder.Unbind<ProfileView>();
        context.MediationBinder.Unbind<FriendsListView>();
        context.CommandBinder.Unbind<MatchSelectedSignal>();
        context.CommandBinder.Unbind<ReplaySelectedSignal>();
        context.MediationBinder.Unbind<StoreView>();
        context.MediationBinder.Unbind<AdsView>();
        context.MediationBinder.Unbind<MissionsView>();
        context.CommandBinder.Unbind<OfferClickedSignal>();
        context.CommandBinder.Unbind<PositionCharacterSignal>();
    }
}
