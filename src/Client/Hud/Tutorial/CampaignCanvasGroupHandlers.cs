using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Active while a mission waits for the player to read a text.</summary>
public sealed class CampaignUILockCanvasGroupHandler : TwoStateCanvasGroupHandler
{
    static CampaignUILockCanvasGroupHandler() => GameLoop.WasReset += static () => AllCampaignHandlersActive = false;

    public static bool AllCampaignHandlersActive { get; private set; }
    public static BrakkaAction OnRefreshState { get; } = new();

    public static void SetWaitInputLock(bool isLocked)
    {
        AllCampaignHandlersActive = isLocked;
        OnRefreshState.Invoke();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Listen(OnRefreshState, UpdateHandlerState);
        UpdateHandlerState();
    }

    private void UpdateHandlerState() => SetActive(AllCampaignHandlersActive);
}

/// <summary>Active while a mission shows a group that this part of the interface is in. Other matches show them all.</summary>
public sealed class LockstepSwapUICanvasGroupHandler : TwoStateCanvasGroupHandler
{
    public bool isMovementUI;
    public bool isAbilitiesUI;
    public bool isMiniMapUI;
    public bool isTimerUI;
    public bool isScoreboardUI;
    public bool isTutorialUI;

    public LockstepSwapUICanvasGroupHandler() => m_active = true;

    public new void SetActive(bool active) => base.SetActive(active);

    public bool IsInGroup(UIGroup group) => group switch
    {
        UIGroup.Movement => isMovementUI,
        UIGroup.Abilities => isAbilitiesUI,
        UIGroup.MiniMap => isMiniMapUI,
        UIGroup.Timer => isTimerUI,
        UIGroup.Scoreboard => isScoreboardUI,
        UIGroup.Tutorial => isTutorialUI,
        UIGroup.All => isMovementUI || isAbilitiesUI || isMiniMapUI || isTimerUI || isScoreboardUI || isTutorialUI,
        _ => false,
    };

    protected override void OnEnabled()
    {
        base.OnEnabled();
        this.Listen<EventOnSwapUI>(swap =>
        {
            if (IsInGroup(swap.group))
                SetActive(swap.on);
        });
    }

    // Hidden from the start, because the first step of the script, which decides what shows, comes only after the intro.
    protected override void OnFirstFrame()
    {
        if (LockstepGame.RuntimeConfig is { isCampaignEnabled: true } && CharacterView.GetLockstepGameState() < GameState.Running)
            SetActive(false);
    }
}

/// <summary>Active unless a mission has taken the controls from the player.</summary>
public sealed class LockstepAllowsPlayerInputCanvasGroupHandler : TwoStateCanvasGroupHandler
{
    public LockstepAllowsPlayerInputCanvasGroupHandler() => m_active = true;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        this.Listen<EventOnEnablePlayerInput>(_ => SetActive(true));
        this.Listen<EventOnDisablePlayerInput>(_ => SetActive(false));
    }
}
