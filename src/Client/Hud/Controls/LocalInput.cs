using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Provides the input that calls a killstreak.</summary>
public interface IKillstreakInput
{
    KillstreakInput GetInput(int player);
}

/// <summary>Assembles the local player's input for each tick. A press is sent again until the hero has acted on it.</summary>
public sealed class LocalInput : LocalInputSource
{
    /// <summary>The killstreak that is being aimed, or was last.</summary>
    public static IKillstreakInput? killstreakInput;

    public static UpdateTargetPrefsInput LocalTargetPrefsInput;

    /// <summary>The player has used any control since the last tick, and so isn't away.</summary>
    public static bool TapInputThisFrame;

    public MobaAbilityButtonsManager? mobaAbilityManager;

    private Input _i;

    static LocalInput() => GameLoop.WasReset += () => (killstreakInput, LocalTargetPrefsInput, TapInputThisFrame) = (null, default, false);

    public override (Input Input, InputFlags Flags) PollInput(int player)
    {
        if (LockstepGame.WatchingMatch)
            return (default, InputFlags.None);
        var manager = mobaAbilityManager!;
        manager.InputNeeded.Invoke();
        manager.OfferPress();
        _i = default;
        _i.Movement = manager.MovementInput.ToFixed();
        _i.Ability0 = manager.GetAbilityInput(0);
        _i.Ability1 = manager.GetAbilityInput(1);
        _i.Ability2 = manager.GetAbilityInput(2);
        _i.UpgradeInput = manager.UpgradeInput;
        _i.AbilityAim = manager.InputAim.ToFixed();
        _i.killstreakInput = GetKillstreakInputByPlayer(player);
        _i.TapPing = TapInputThisFrame;
        TapInputThisFrame = false;
        _i.TargetPrefsInput = LocalTargetPrefsInput;
        _i.CampaignInput.Continue = manager.ContinueCampaign;
        manager.ResetInputs();
        return (_i, InputFlags.Repeatable);
    }

    public KillstreakInput GetKillstreakInputByPlayer(int playerIndex) => killstreakInput?.GetInput(playerIndex) ?? default;

    public KillstreakDataAsset? GetKillstreakAssetPlayer(int playerIndex) =>
        Looks.Of<KillstreakDataAsset>(LockstepGame.RuntimeConfig?.Players?.ElementAtOrDefault(playerIndex)?.KillstreakData.Instance);

    public void OnTargetTypeChange(InputTargetType type) => LocalTargetPrefsInput.TargetType = type;

    public void OnClearWaitForContinue(EventOnClearWaitForContinue cleared) => mobaAbilityManager.OrNothing()?.ResetCampaignContinue();

    protected override void OnEnabled()
    {
        mobaAbilityManager?.TargetTypeChanged.AddListener(OnTargetTypeChange);
        LocalTargetPrefsInput = new()
        {
            PetTargetType = (CharacterType)(Preferences.GetInt(PetTargetPriorityDropdown.PreferenceKey) + 1),
            TargetPriority = (TargetingPriority)Preferences.GetInt(TargetPriorityDropdown.PreferenceKey),
            TargetType = InputTargetType.Auto,
            // Never reset: the match reads the preferences only in ticks that have this flag.
            ChangedTargetingMode = true,
        };
        mobaAbilityManager?.ChangeTargetType(InputTargetType.Auto);
        this.Listen<EventOnClearWaitForContinue>(OnClearWaitForContinue);
    }

    protected override void OnDisabled()
    {
        mobaAbilityManager?.TargetTypeChanged.RemoveListener(OnTargetTypeChange);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        killstreakInput = null;
    }
}
