using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>
/// A control of the match's interface. It takes input only while the canvas groups around it allow that, and drops what it
/// holds when they no longer do.
/// </summary>
public abstract unsafe class InputHandlerBase : Behaviour, IPointerCancelHandler
{
    /// <summary>Found among the parents when nothing is set.</summary>
    public MobaAbilityButtonsManager? manager;

    public bool IsInteractable { get; private set; }

    protected bool CanBePressed => IsActiveAndEnabled && IsInteractable;

    /// <summary>Drops whatever this control holds.</summary>
    public abstract void ClearInput();

    public void OnPointerCancel(PointerEventData data) => ClearInput();

    public EntityRef GetLocallPlayerRef() => ViewHelper.LocalPlayerEntityRef;

    public Character* GetLocalPlayer() => ViewHelper.GetLocalLockstepCharacter();

    protected override void OnEnabled()
    {
        manager = manager.OrNothing() ?? SceneObject.GetComponentInParent<MobaAbilityButtonsManager>();
        if (manager == null)
            Enabled = false;
    }

    protected override void OnDisabled() => ClearInput();

    protected override void OnCanvasGroupChanged()
    {
        IsInteractable = CanvasGroup.AllowsInteraction(Transform);
        if (!IsInteractable)
            ClearInput();
    }
}

/// <summary>The button of an ability. It is released when the player's hero dies.</summary>
public abstract class AbilityButtonHandler : InputHandlerBase
{
    /// <summary>0 is the basic attack, 1 and 2 are the special abilities.</summary>
    public int abilityIndex;

    public virtual void ButtonDown() { }

    /// <summary>
    /// Called for presses of the mouse or a finger. An upgrade's button may have stood over this one: the second tap of a
    /// double tap on it isn't meant for the ability.
    /// </summary>
    public void PointerDown()
    {
        if (!manager!.InUpgradeMode && !manager.HasJustChosen)
            ButtonDown();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        this.Listen<EventOnCharacterDeath>(LetGoOnDeath);
    }

    private void LetGoOnDeath(EventOnCharacterDeath death)
    {
        if (ViewHelper.IsLocalPlayer(death.Character))
            ClearInput();
    }
}
