using Thornmaw.Engine;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>
/// Contributes one condition to the canvas group of its object: while the player is alive, while a window is open. All
/// handlers of an object together decide how opaque the group is and whether it takes input.
/// </summary>
public abstract class CanvasGroupHandler : View
{
    private static readonly List<CanvasGroupHandler> Handlers = [];

    /// <summary>Whether the condition holds.</summary>
    [Stored] protected bool m_active;

    private CanvasGroup? m_canvaGroup;

    /// <summary>Setting it changes nothing on the screen before <see cref="OnHandlerStateChanged"/>.</summary>
    public bool Active
    {
        get => m_active;
        set => m_active = value;
    }

    /// <summary>Combines all handlers of the object and shows the result.</summary>
    public void OnHandlerStateChanged()
    {
        SceneObject.GetComponents(Handlers);
        var state = CanvasGroupState.Default;
        for (var i = Handlers.Count - 1; i >= 0; i--)
            if (Handlers[i].IsActiveAndEnabled)
                state = Handlers[i].ModifyState(state, Handlers[i].m_active);
        for (var i = Handlers.Count - 1; i >= 0; i--)
            Handlers[i].OnPostModifyState(state);
        Handlers.Clear();
        UpdateCanvasGroup(state);
    }

    public void UpdateCanvasGroup(CanvasGroupState state)
    {
        m_canvaGroup ??= GetComponent<CanvasGroup>();
        if (!m_canvaGroup.IsAlive())
            return;
        m_canvaGroup.Alpha = state.alpha;
        m_canvaGroup.Interactable = state.interactible;
        m_canvaGroup.BlocksRaycasts = state.blocksRaycasts;
        m_canvaGroup.IgnoreParentGroups = state.ignoreParentGroups;
    }

    /// <summary>Applies this handler's condition to the state that the handlers after it on the object have left.</summary>
    protected abstract CanvasGroupState ModifyState(CanvasGroupState state, bool active);

    /// <summary>Called with the combined state, even while this handler is disabled.</summary>
    protected virtual void OnPostModifyState(CanvasGroupState state) { }

    /// <summary>Sets the condition, and updates the canvas group if that is a change.</summary>
    protected void SetActive(bool active)
    {
        if (m_active == active)
            return;
        m_active = active;
        OnHandlerStateChanged();
    }

    /// <summary>How a canvas group looks and reacts.</summary>
    [Storable]
    public struct CanvasGroupState(float alpha, bool interactible, bool blocksRaycasts, bool ignoreParentGroups) : IEquatable<CanvasGroupState>
    {
        public float alpha = alpha;
        public bool interactible = interactible;
        public bool blocksRaycasts = blocksRaycasts;
        public bool ignoreParentGroups = ignoreParentGroups;

        public static CanvasGroupState Default { get; } = new(1, true, true, false);

        public static CanvasGroupState Disabled { get; } = new(0, false, false, false);

        public readonly CanvasGroupState With(CanvasGroupState other) => new(
            alpha * other.alpha, interactible && other.interactible, blocksRaycasts && other.blocksRaycasts,
            ignoreParentGroups || other.ignoreParentGroups);

        /// <summary>Opacities count as equal when no player could tell them apart.</summary>
        public readonly bool Equals(CanvasGroupState other) =>
            MathF.Abs(alpha - other.alpha) <= 0.003f && interactible == other.interactible
            && blocksRaycasts == other.blocksRaycasts && ignoreParentGroups == other.ignoreParentGroups;

        public override readonly bool Equals(object? other) => other is CanvasGroupState state && Equals(state);

        public override readonly int GetHashCode() => HashCode.Combine(interactible, blocksRaycasts, ignoreParentGroups);
    }
}

/// <summary>A handler with one state for while its condition holds and one for while it does not.</summary>
public abstract class TwoStateCanvasGroupHandler : CanvasGroupHandler
{
    [FormerName("whenElementVisible"), FormerName("unlockedState")] public CanvasGroupState activeState = CanvasGroupState.Default;
    [FormerName("whenElementNotVisible"), FormerName("lockedState")] public CanvasGroupState inactiveState = CanvasGroupState.Disabled;

    protected override CanvasGroupState ModifyState(CanvasGroupState state, bool active) =>
        state.With(active ? activeState : inactiveState);
}
