using System.Collections;
using Thornmaw.Engine;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;
using Button = Thornmaw.Engine.Button;

namespace Thornmaw.Client;

/// <summary>
/// Decides when the overlays below it guide a new player through a part of the menu. The account tells anew each time
/// whether a step is due. Controls are named by their paths from the root of the menu, as windows may be made later.
/// </summary>
public abstract class TutorialStep : View
{
    /// <summary>How long to wait for an entry of a list, because lists are filled only after their page has opened.</summary>
    private const float LongestListWaitSeconds = 2;

    public float delay = 0.5f;

    /// <summary>The parent of an entry while that is lifted out of its list.</summary>
    public Transform? parent;

    private readonly HashSet<EngineEventBase> _invoked = [];
    private Action? _putBack;
    private bool _isAbandoned;

    [Inject] public PlayerAccountData playerAccount { get; set; } = null!;
    [Inject] public ShopService ShopService { get; set; } = null!;

    /// <summary>Shows the first overlay.</summary>
    [Stored] public EngineEvent onTrigger { get; } = new();

    /// <summary>Describes the player's progress. A step that was skipped doesn't return until this changes.</summary>
    protected virtual string Occasion => DismissedTips.OccasionOf(playerAccount);

    protected bool IsDismissed => DismissedTips.Has(Occasion, SceneObject);

    /// <summary>Whether the player can afford what the step leads to. Checked late, when the prices have arrived.</summary>
    protected virtual bool IsWithinReach => true;

    protected bool HasNoHistory => playerAccount is { MatchHistory: null or [], GamesPlayed: 0 };

    /// <summary>Begins the step, even if it was skipped earlier: the player may have followed the previous step to this one.</summary>
    public virtual void Show()
    {
        _isAbandoned = false;
        Delay(delay, () =>
        {
            if (IsWithinReach)
                onTrigger.Invoke();
            else
                _isAbandoned = true;
        });
    }

    /// <summary>Ends the step: restores the screen, and no longer reacts to what the player does.</summary>
    public void Abandon()
    {
        _isAbandoned = true;
        DismissedTips.Add(Occasion, SceneObject);
        StopAllRoutines();
        PutBack();
    }

    protected void ShowUnlessSkipped()
    {
        if (!IsDismissed)
            Show();
    }

    /// <summary>The player's gold minus the price of the hero, unless they own it. Negative if they can't afford it.</summary>
    protected int GoldBeside(string heroId)
    {
        var price = playerAccount.Inventory.Has(heroId) ? null : ShopService.FindOffer("skins", heroId);
        return playerAccount.BalanceOf(CurrencyKeys.Gold) - (price?.Price ?? 0);
    }

    protected void Press(string buttonPath) => Transform.FindInTree<Button>(buttonPath)?.OnClick.Invoke();

    /// <summary>Raises an event the first time that a button is clicked or a toggle changes.</summary>
    protected void Watch(string controlPath, EngineEvent raised)
    {
        if (controlPath != "")
            StartRoutine(Steps());

        IEnumerator Steps()
        {
            Selectable? control;
            while ((control = Transform.FindInTree<Selectable>(controlPath)) == null)
                yield return null;
            if (control is Toggle toggle)
                Listen(toggle.OnValueChanged, _ => RaiseOnce(raised), Until.Destroyed);
            else
                Listen(((Button)control).OnClick, () => RaiseOnce(raised), Until.Destroyed);
        }
    }

    /// <summary>Takes an entry out of its list, so that nothing clips it, and points at it until it is pressed.</summary>
    protected void Lift<TEntry>(string listPath, Func<TEntry, bool> matches, Func<TEntry, (Button? Button, SceneObject? Highlight)> parts,
        TutorialOverlay overlay, Action pressed) where TEntry : Component
    {
        if (!_isAbandoned)
            StartRoutine(Steps());

        IEnumerator Steps()
        {
            for (var end = Clock.Now + LongestListWaitSeconds; Clock.Now < end;)
            {
                yield return Wait.Seconds(0.3f);
                var entries = Transform.FindInTree<Transform>(listPath)?.Children.Select(static child => child.GetComponent<TEntry>());
                if (entries?.FirstOrDefault(entry => entry is { SceneObject.ActiveInHierarchy: true } && matches(entry)) is not { } found)
                    continue;
                var (button, highlight) = parts(found);
                Lift(found.Transform, button!, highlight, overlay, pressed);
                yield break;
            }
        }
    }

    private void Lift(Transform entry, Button button, SceneObject? highlight, TutorialOverlay overlay, Action pressed)
    {
        PutBack();
        var (list, index) = (entry.Parent!, entry.SiblingIndex);
        // Keeps the entry's place, or the others would move up into it.
        var gap = new SceneObject("Gap", list).AddComponent<RectTransform>();
        (gap.SiblingIndex, gap.SizeDelta) = (index, ((RectTransform)entry).Rect.Size);
        highlight?.SetActive(true);
        entry.SetParent(parent);
        button.OnClick.AddListener(OnPressed);
        overlay.Target = button;
        overlay.SceneObject.SetActive(true);
        _putBack = () =>
        {
            button.OnClick.RemoveListener(OnPressed);
            overlay.SceneObject.SetActive(false);
            highlight?.SetActive(false);
            gap.SceneObject.Destroy();
            entry.SetParent(list);
            entry.SiblingIndex = index;
        };
        StartRoutine(StayWith(list));

        void OnPressed()
        {
            PutBack();
            pressed();
        }
    }

    /// <summary>Puts the lifted entry back when its page closes.</summary>
    private IEnumerator StayWith(Transform list)
    {
        while (_putBack != null && list.SceneObject.ActiveInHierarchy)
            yield return null;
        PutBack();
    }

    private void PutBack()
    {
        var putBack = _putBack;
        _putBack = null;
        putBack?.Invoke();
    }

    private void RaiseOnce(EngineEvent raised)
    {
        if (!_isAbandoned && _invoked.Add(raised))
            raised.Invoke();
    }
}
