using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

// Each watches for one thing that the player does. Lessons and hints are wired to them.

/// <summary>Tells of every hit on the enemy's nexus, whoever it comes from.</summary>
public sealed class LocalPlayerAttacksEnemyBase : Behaviour
{
    [Stored] public EngineEvent OnLocalPlayerAttackBase { get; } = new();

    protected override void OnEnabled() => this.Listen<EventOnNexusAttacked>(attack =>
    {
        if (ViewHelper.GetLocalRuntimePlayer() is { } player && player.Team != attack.Team)
            OnLocalPlayerAttackBase.Invoke();
    });
}

/// <summary>Tells when the player's own hero takes a camp.</summary>
public sealed class LocalPlayerDefeatCamp : Behaviour
{
    [Stored] public EngineEvent OnLocalPlayerCaptureCamp { get; } = new();

    protected override void OnEnabled() => this.Listen<EventOnCampCaptured>(capture =>
    {
        if (ViewHelper.IsLocalPlayer(capture.killer))
            OnLocalPlayerCaptureCamp.Invoke();
    });
}

/// <summary>Tells in every frame in which the player's hero is near a place.</summary>
public sealed class LocalPlayerDistance : Behaviour
{
    public float minDistance = 5;
    public Transform target = null!;

    [Stored] public EngineEvent OnLocalPlayerDistance { get; } = new();

    protected override void OnLateFrame()
    {
        if (ViewHelper.localPlayerView.OrNothing() is { } hero && Vector3.Distance(hero.Transform.Position, target.Position) <= minDistance)
            OnLocalPlayerDistance.Invoke();
    }
}

/// <summary>A placeholder that watches for nothing.</summary>
public sealed class LocalPlayerHealthThreshold : Behaviour;

/// <summary>Tells when the player's own hero kills anything.</summary>
public sealed class LocalPlayerKill : Behaviour
{
    [Stored] public EngineEvent OnLocalPlayerCharacterDeath { get; } = new();

    protected override void OnEnabled() => this.Listen<EventOnCharacterDeath>(death =>
    {
        if (ViewHelper.IsLocalPlayer(death.Sender))
            OnLocalPlayerCharacterDeath.Invoke();
    });
}

/// <summary>Highlights the killstreak's button after a few seconds, and tells when the killstreak is charged.</summary>
public sealed class LocalPlayerKillStreak : Behaviour
{
    private const float GlowDelaySeconds = 5;

    [Stored] public EngineEvent OnLocalPlayerKillStreakApplied { get; } = new();

    public static void GlowKillStreakButton(bool glows) => Objects.Find<KillstreakButtonCanvasGroupHandler>()?.ShowOver(glows);

    protected override void OnEnabled()
    {
        Delay(GlowDelaySeconds, static () => GlowKillStreakButton(true));
        this.Listen<EventKillstreakChargeEvent>(charge =>
        {
            if (!charge.chargeData.isCharged || !ViewHelper.IsLocalPlayer(charge.owner))
                return;
            GlowKillStreakButton(false);
            OnLocalPlayerKillStreakApplied.Invoke();
        });
    }
}

/// <summary>Tells when the player begins to aim a killstreak.</summary>
public sealed class LocalPlayerKillStreakButton : Behaviour
{
    [Stored] public EngineEvent OnLocalPlayerKillStreakButtonApplied { get; } = new();

    protected override void OnEnabled() => KillstreakButtonHandler.OnPressKillStreakAbility += OnLocalPlayerKillStreakButtonApplied.Invoke;

    protected override void OnDisabled() => KillstreakButtonHandler.OnPressKillStreakAbility -= OnLocalPlayerKillStreakButtonApplied.Invoke;
}

/// <summary>Offers only one ability for the next point, and tells when the point is spent.</summary>
public sealed class LocalPlayerUpgrade : Behaviour
{
    /// <summary>Below 0 the choice stays free.</summary>
    public int indexAbility = 2;

    [Stored] public EngineEvent OnLocalPlayerUpgradeApplied { get; } = new();

    protected override void OnEnabled()
    {
        MobaAbilityButtonsManager.OnPressButtonUpgradeAbility += HideOthers;
        this.Listen<EventOnCharacterAppliedUpgrade>(upgrade =>
        {
            if (ViewHelper.IsLocalPlayer(upgrade.Character))
                OnLocalPlayerUpgradeApplied.Invoke();
        });
    }

    protected override void OnDisabled() => MobaAbilityButtonsManager.OnPressButtonUpgradeAbility -= HideOthers;

    private void HideOthers(SceneObject[] buttons)
    {
        foreach (var button in buttons)
        {
            if (indexAbility >= 0 && button.GetComponentInChildren<UpgradeAbilityButtonHandler>(includeInactive: true)?.AbilityIndex != indexAbility)
                button.SetActive(false);
        }
    }
}
