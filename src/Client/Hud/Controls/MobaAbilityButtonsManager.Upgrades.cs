using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

// What the buttons show of the player's hero, and how points are spent.
public sealed unsafe partial class MobaAbilityButtonsManager
{
    private const float NoLock = 0.001f;

    private static readonly string[] UpgradeControls = ["Upgrade0", "Upgrade1", "Upgrade2"];

    /// <summary>A tap within this many seconds of a choice is the second of a double tap.</summary>
    private const double DoubleTap = 0.3;

    /// <summary>Says that there is a point to spend.</summary>
    public CanvasGroup? abilityUpgradeCanvasGroup;

    public Image? movementLockedImage;

    /// <summary>Show how much longer the abilities are locked.</summary>
    public Image[] abilitiesLockedImages = [];

    /// <summary>Shows the progress towards the next point.</summary>
    public Image? upgradeLevelFillImage;

    /// <summary>Shown when nothing is left to learn.</summary>
    public SceneObject? MaxLevelObj;

    public AudioSource? UpgradeAvailibleAudioSource;
    public AudioSource? loopUpgradeAudioS;

    /// <summary>Takes no input while the hero is stunned.</summary>
    public CanvasGroup? lockAbilityGroup;

    /// <summary>The buttons of the abilities, each hidden until its ability has been learned.</summary>
    public CanvasGroup[] buttons = [];

    /// <summary>The key hints of the buttons. Those of the upgrade buttons replace them while a point is being spent.</summary>
    public SceneObject[] prompts = [];

    /// <summary>Offered in place of the buttons while a point is being spent.</summary>
    public SceneObject[] UpgradeButtons = [];

    public ButtonLevelSlotList UpgradeNumbers = new();
    public HeroUILoader? heroUILoader;

    /// <summary>Shows on the upgrade buttons what a point would go to.</summary>
    public HeroUILoader? upgradeUILoader;

    private readonly int[] shownLevels = [int.MinValue, int.MinValue, int.MinValue];
    private float maxAbilityLockTime;
    private bool _isStunned;
    private bool isgameEnded;
    private long _leftChoiceAt = -1;
    private double _choseAt = double.NegativeInfinity;

    /// <summary>The upgrade buttons from which the player now chooses.</summary>
    public static event Action<SceneObject[]>? OnPressButtonUpgradeAbility;

    /// <summary>The player is offered a choice of abilities to spend the point on.</summary>
    public bool InUpgradeMode { get; private set; }

    /// <summary>The press of this frame spends the point. On a gamepad the same button would also use the ability.</summary>
    public bool IsChoosingUpgrade => InUpgradeMode && Array.Exists(UpgradeControls, static control => Devices.Player(0).ButtonDown(control));

    /// <summary>The player chose a moment ago, so the next tap may be the second of a double tap.</summary>
    public bool HasJustChosen => Clock.UnscaledNow < _choseAt + DoubleTap;

    /// <summary>There is a point to spend, and the interface says so.</summary>
    public bool canUpgrade { get; private set; }

    /// <summary>-1 for an ability that the hero has still to learn.</summary>
    public int GetAbilityLevelIndex(int i)
    {
        var hero = ViewHelper.GetLocalLockstepCharacter();
        return hero != null && i is >= 0 and < HeroAbilities.Count ? hero->AbilityStatus.AbilityLevels[i] : i == 0 ? 0 : -1;
    }

    public bool IsMaxLevel(int i)
    {
        var hero = ViewHelper.GetLocalLockstepCharacter();
        return i is >= 0 and < HeroAbilities.Count && HeroAbilities.Of(hero, i) is { } ability
            && hero->AbilityStatus.AbilityLevels[i] + 1 >= (ability.levelBasedStatsData?.Length ?? 0);
    }

    public bool IsMaxLeveled() => IsMaxLevel(0) && IsMaxLevel(1) && IsMaxLevel(2);

    public void OnUpdateLocalPlayerUI()
    {
        var hero = ViewHelper.GetLocalLockstepCharacter();
        if (hero == null || hero->CharacterStatus.IsDead)
            return;
        var abilities = &hero->AbilityStatus;
        var status = &hero->CharacterStatus;
        var stunned = status->Speed == 0 ? status->MovementStatusEffect.Duration.AsFloat : 0;
        OnAbilitiesLocked(float.Max(abilities->AbilityUseLocked ? abilities->AbilityUseLockedTimer.AsFloat : 0, stunned));
        // Only a stun disables the buttons. If the hero's own attacks did too, each would interrupt the player's aim.
        if (lockAbilityGroup != null && _isStunned != stunned > NoLock)
        {
            _isStunned = !_isStunned;
            lockAbilityGroup.Interactable = !_isStunned;
            // A mission may disable the same group, so its handlers decide whether it works again.
            if (!_isStunned)
                lockAbilityGroup.GetComponent<CanvasGroupHandler>()?.OnHandlerStateChanged();
        }
        if (movementLockedImage != null)
            movementLockedImage.Enabled = abilities->AbilityLockingMovement;
        OnUpgradeLevelUpdated(status->Stats.XP.AsFloat);
        // When the interface loads before the match, OnEnabled has found no hero yet.
        if (shownLevels[0] == int.MinValue)
            SetupButtons();
        // A player who rejoins has missed the events for points and learned abilities.
        if (!canUpgrade && !InUpgradeMode && !isgameEnded && status->Stats.XP >= 1
            && LockstepGame.Frame!.Global->GameController.SpawnConfig is { SpecialAbilitiesEnabled: true })
            ShowAbilityUpgradeUI(true);
        for (var i = 0; i < HeroAbilities.Count; i++)
        {
            if (shownLevels[i] != abilities->AbilityLevels[i])
                ShowLevel(i, abilities->AbilityLevels[i]);
        }
    }

    public void OnAbilitiesLocked(float time)
    {
        maxAbilityLockTime = time <= NoLock ? 0 : float.Max(maxAbilityLockTime, time);
        foreach (var image in abilitiesLockedImages)
            image.FillAmount = time <= NoLock ? 0 : time / maxAbilityLockTime;
    }

    public void OnUpgradeLevelUpdated(float percent)
    {
        if (upgradeLevelFillImage != null)
            upgradeLevelFillImage.FillAmount = percent;
    }

    public void ShowAbilityUpgradeUI(bool on)
    {
        if (on && !isgameEnded && IsMaxLeveled())
            return;
        canUpgrade = on && !isgameEnded;
        if (!canUpgrade)
            loopUpgradeAudioS.OrNothing()?.Stop();
        else if (UpgradeAvailibleAudioSource != null)
        {
            UpgradeAvailibleAudioSource.Play();
            if (loopUpgradeAudioS is { IsPlaying: false })
                loopUpgradeAudioS.Play();
        }
        SwapCanvas(abilityUpgradeCanvasGroup, canUpgrade);
    }

    /// <summary>Lets the player choose the ability that the point goes to.</summary>
    public void OnUpdateReadyToUpgradeAbility()
    {
        // The same press has just closed the choice, and must not open it again.
        if (_leftChoiceAt == Clock.FrameCount)
            return;
        canUpgrade = false;
        InUpgradeMode = true;
        if (abilityUpgradeCanvasGroup != null)
            (abilityUpgradeCanvasGroup.Interactable, abilityUpgradeCanvasGroup.BlocksRaycasts) = (false, false);
        for (var i = 0; i < UpgradeButtons.Length; i++)
        {
            if (!IsMaxLevel(i))
                UpgradeButtons[i].SetActive(true);
        }
        foreach (var button in buttons)
            (button.Alpha, button.BlocksRaycasts) = (0.7f, false);
        ShowPrompts(false);
        OnPressButtonUpgradeAbility?.Invoke(UpgradeButtons);
    }

    /// <summary>Keeps the point for later.</summary>
    public void LeaveUpgradeMode()
    {
        EndUpgradeMode();
        (canUpgrade, _leftChoiceAt) = (true, Clock.FrameCount);
        SwapCanvas(abilityUpgradeCanvasGroup, true);
    }

    public void SwapCanvas(CanvasGroup? group, bool on)
    {
        if (group != null)
            WindowManager.ToggleCanvasGroup(group, on);
    }

    private void SetupButtons()
    {
        if (ViewHelper.GetLocalRuntimePlayer() is { } player && Looks.Of<HeroDataAsset>(player.CharacterData.Instance) is { } hero)
        {
            heroUILoader.OrNothing()?.LoadToUI(hero);
            upgradeUILoader.OrNothing()?.LoadToUI(hero);
        }
        for (var i = 0; i < UpgradeNumbers.Count; i++)
            UpgradeNumbers[i].DisplayNumber(GetAbilityLevelIndex(i) + 1);
    }

    private void CanUpgrade(EventOnCharacterCanUpgrade raised)
    {
        if (ViewHelper.IsLocalPlayer(raised.Character))
            ShowAbilityUpgradeUI(true);
    }

    private void AppliedUpgrade(EventOnCharacterAppliedUpgrade applied)
    {
        if (!ViewHelper.IsLocalPlayer(applied.Character))
            return;
        ShowAbilityUpgradeUI(false);
        if (InUpgradeMode)
            _choseAt = Clock.UnscaledNow;
        EndUpgradeMode();
        BrakkaUIMediator.WritePlayerEvent.Invoke("playerUpgradedAbility", new()
        {
            ["gameTime"] = LockstepGame.Frame?.Global->GameController.GameTimer,
            ["abilityNum"] = applied.AbilityNum,
            ["abilityLevel"] = GetAbilityLevelIndex(applied.AbilityNum) + 1,
        });
    }

    private void EndUpgradeMode()
    {
        InUpgradeMode = false;
        foreach (var button in UpgradeButtons)
            button.SetActive(false);
        ShowPrompts(true);
        for (var i = 0; i < HeroAbilities.Count; i++)
            ShowLevel(i, GetAbilityLevelIndex(i));
    }

    private void GameEnd(EventOnGameEnded ended)
    {
        isgameEnded = true;
        loopUpgradeAudioS.OrNothing()?.Stop();
    }

    private void ShowPrompts(bool shown)
    {
        foreach (var prompt in prompts)
            prompt.SetActive(shown);
    }

    private void ShowLevel(int ability, int level)
    {
        shownLevels[ability] = level;
        if (ability < buttons.Length && !InUpgradeMode)
            SwapCanvas(buttons[ability], level >= 0);
        if (ability < UpgradeNumbers.Count)
            UpgradeNumbers[ability].DisplayNumber(level + 1);
        MaxLevelObj.OrNothing()?.SetActive(IsMaxLeveled());
    }
}
