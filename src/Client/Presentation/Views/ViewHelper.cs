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
    /// <summary>The gates' bodies in the scene: middle, bottom, top.</summary>
    public GateViewVisual[] redGateVisuals = [];

    public GateViewVisual[] blueGateVisuals = [];

    static ViewHelper() => GameLoop.WasReset += Forget;

    public static Dictionary<EntityRef, CharacterView> EntityRefToCharacterView { get; } = new(128);
    public static BrakkaAction<CharacterView> OnCharacterAdded { get; } = new();
    public static BrakkaAction<CampView> OnCampAdded { get; } = new();
    public static BrakkaAction<HealthPotView> OnHealthPotAdded { get; } = new();
    public static BrakkaAction<GateView> OnGateAdded { get; } = new();
    public static List<HeroView> redHeroViews { get; } = [];
    public static List<HeroView> blueHeroViews { get; } = [];

    /// <summary>Whose sight is shown; a watcher has no team and sees everything.</summary>
    public static Team localTeam { get; set; }

    /// <summary>The hero of whoever sits at this machine.</summary>
    public static HeroView? localPlayerView { get; set; }

    public static EntityRef LocalPlayerEntityRef =>
        LockstepGame.Running && localPlayerView.IsAlive() ? localPlayerView.EntityRef : EntityRef.None;

    public static bool IsLocalPlayer(EntityPrefabRoot? root) =>
        root.IsAlive() && localPlayerView.IsAlive() && localPlayerView.entityPrefabRoot == root;

    public static bool IsLocalPlayer(EntityRef entity) => localPlayerView.IsAlive() && localPlayerView.EntityRef == entity;

    /// <summary>The own hero's record in the newest frame, or null.</summary>
    public static Character* GetLocalLockstepCharacter() =>
        LockstepGame.Frame is { } frame && localPlayerView.IsAlive() ? frame.GetCharacter(localPlayerView.EntityRef) : null;

    /// <summary>Who sits at this machine, as the match began with them.</summary>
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
        if (LockstepGame.IsSpectator)
            ChangeLocalTeam(Team.None);
        else if (MatchServices.Relay is { InRoom: true, LocalPlayer: { } player })
            localTeam = player.Team == RelayTeam.Blue ? Team.Blue : Team.Red;
        EventOnGameEnded.OnRaised += GameEnded;
        OnGateAdded.AddListener(GateAdded);
    }

    protected override void OnFirstFrame()
    {
        if (LockstepGame.Frame is not { } frame || frame.Global->GameController.SpawnConfig?.CheckEnabled(CharacterSubType.Gate) != false)
            return;
        // The map is played without gates: their ruins stand there from the start.
        foreach (var gate in redGateVisuals.Concat(blueGateVisuals))
            gate.Die();
    }

    protected override void OnDestroyed()
    {
        EventOnGameEnded.OnRaised -= GameEnded;
        OnGateAdded.RemoveListener(GateAdded);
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
        // The interface reads who has won when it changes to its last state.
        BrakkaUIMediator.SetWinner.Invoke(ended.WinningTeam == localTeam, ended.WinningTeam);
        BrakkaUIMediator.SetUIState.Invoke(UIState.Over);
    }

    private void GateAdded(GateView gate)
    {
        if (LockstepGame.Frame is not { } frame)
            return;
        var character = frame.GetCharacter(gate.EntityRef);
        if (character == null || character->CharacterStatus.Team == Team.None)
            return;
        ref readonly var gates = ref frame.Global->ObjectiveController;
        var isRed = character->CharacterStatus.Team == Team.Red;
        EntityRefContainer[] places = isRed
            ? [gates.RedMiddleGate, gates.RedBottomGate, gates.RedTopGate]
            : [gates.BlueMiddleGate, gates.BlueBottomGate, gates.BlueTopGate];
        var place = Array.FindIndex(places, candidate => !candidate.IsNull && candidate.Ref == gate.EntityRef);
        if ((isRed ? redGateVisuals : blueGateVisuals).ElementAtOrDefault(place) is { } visual)
            gate.SetVisual(visual);
    }
}
