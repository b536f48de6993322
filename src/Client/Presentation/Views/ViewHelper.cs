using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>
/// What all views of a match share: whose side the player is on, which hero is the player's own, and who else is there.
/// </summary>
public sealed unsafe class ViewHelper : Behaviour
{
    static ViewHelper() => GameLoop.WasReset += Forget;

    public static Dictionary<EntityRef, CharacterView> EntityRefToCharacterView { get; } = new(128);
    public static BrakkaAction<CharacterView> OnCharacterAdded { get; } = new();
    public static BrakkaAction<CampView> OnCampAdded { get; } = new();
    public static BrakkaAction<HealthPotView> OnHealthPotAdded { get; } = new();
    public static BrakkaAction<GateView> OnGateAdded { get; } = new();
    public static List<HeroView> redHeroViews { get; } = [];
    public static List<HeroView> blueHeroViews { get; } = [];

    /// <summary>The team through whose eyes the match is shown; spectators without a team see everything.</summary>
    public static Team localTeam { get; set; }

    /// <summary>
    /// The team that is shown in the colours of the player's side. In a replay that is the team of the player who saved it, and
    /// for other spectators Blue, whichever hero they follow.
    /// </summary>
    public static Team FriendlyTeam =>
        LockstepGame.ReplayedTeam is var kept and not Team.None ? kept : localTeam == Team.None || LockstepGame.WatchingMatch ? Team.Blue : localTeam;

    /// <summary>The view of the local player's hero.</summary>
    public static HeroView? localPlayerView { get; set; }

    public static EntityRef LocalPlayerEntityRef =>
        LockstepGame.Running && localPlayerView.IsAlive() ? localPlayerView.EntityRef : EntityRef.None;

    public static bool IsLocalPlayer(EntityPrefabRoot? root) =>
        root.IsAlive() && localPlayerView.IsAlive() && localPlayerView.entityPrefabRoot == root;

    public static bool IsLocalPlayer(EntityRef entity) => localPlayerView.IsAlive() && localPlayerView.EntityRef == entity;

    /// <summary>The local player's hero in the newest frame, or null.</summary>
    public static Character* GetLocalLockstepCharacter() =>
        LockstepGame.Frame is { } frame && localPlayerView.IsAlive() ? frame.GetCharacter(localPlayerView.EntityRef) : null;

    /// <summary>The local player, as the match was set up with them.</summary>
    public static RuntimePlayer? GetLocalRuntimePlayer()
    {
        if (LockstepGame.Frame?.RuntimeConfig is not { } config)
            return null;
        if (config.GameMode == GameMode.Local)
            return config.Players?.FirstOrDefault();
        return LockstepGame.RelayPlayerToLockstepPlayer?.Invoke(MatchServices.Relay?.LocalPlayer) is { IsValid: true } seat
            ? config.aiPlayers?.ElementAtOrDefault(seat)
            : null;
    }

    public static void ChangeLocalTeam(Team team)
    {
        localTeam = team;
        FogOfWar.ShowTeam((int)team);
        if (team != Team.None)
            return;
        FogOfWar.Enabled = false;
        FOWHelper.UpdateFOWAction.Invoke();
    }

    protected override void OnCreated()
    {
        if (LockstepGame.WatchingMatch)
            ChangeLocalTeam(Team.None);
        else if (MatchServices.Relay is { InRoom: true, LocalPlayer: { } player })
            localTeam = player.Team == RelayTeam.Blue ? Team.Blue : Team.Red;
        this.Listen<EventOnGameEnded>(GameEnded, Until.Destroyed);
    }

    protected override void OnDestroyed()
    {
        redHeroViews.Clear();
        blueHeroViews.Clear();
    }

    private static void Forget()
    {
        EntityRefToCharacterView.Clear();
        redHeroViews.Clear();
        blueHeroViews.Clear();
        (localPlayerView, localTeam) = (null, Team.None);
    }

    private static void GameEnded(EventOnGameEnded ended)
    {
        foreach (var hero in blueHeroViews)
            hero.ShowResult(won: ended.WinningTeam == Team.Blue);
        foreach (var hero in redHeroViews)
            hero.ShowResult(won: ended.WinningTeam == Team.Red);
        // The winner comes first, because the interface reads it when it changes to its last state.
        BrakkaUIMediator.SetWinner.Invoke(ended.WinningTeam == localTeam, ended.WinningTeam);
        BrakkaUIMediator.SetUIState.Invoke(UIState.Over);
    }
}
