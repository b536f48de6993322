using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Lets a canvas group pulse, on top of the state from the other handlers, unless they keep it hidden.</summary>
public sealed class PingPongCanvasGroupHandler : CanvasGroupHandler
{
    private const float On = 0.997f;
    public Curve alphaCurve = Curve.Linear(0, 1, 1, 1);
    public Curve interactibleCurve = Curve.Linear(0, 1, 1, 1);
    public Curve blockRaycastCurve = Curve.Linear(0, 1, 1, 1);
    public Curve ignoreParentGroupsCurve = Curve.Linear(0, 0, 1, 0);
    private CanvasGroupState previousGroupState;

    /// <summary>Wired to controls.</summary>
    public void SetActiveState(bool visible) => SetActive(!visible);

    protected override void OnCreated()
    {
        base.OnCreated();
        m_active = true;
        OnHandlerStateChanged();
    }

    protected override CanvasGroupState ModifyState(CanvasGroupState state, bool active) => state;

    protected override void OnPostModifyState(CanvasGroupState state)
    {
        previousGroupState = state;
        Enabled = !state.Equals(CanvasGroupState.Disabled);
    }

    protected override void OnLateFrame()
    {
        var keys = Math.Max(
            Math.Max(alphaCurve.Keys.Count, interactibleCurve.Keys.Count),
            Math.Max(blockRaycastCurve.Keys.Count, ignoreParentGroupsCurve.Keys.Count));
        var time = Blend.PingPong(Clock.SinceSceneLoad, keys);
        UpdateCanvasGroup(previousGroupState.With(new(
            alphaCurve.Evaluate(time), interactibleCurve.Evaluate(time) > On, blockRaycastCurve.Evaluate(time) > On,
            ignoreParentGroupsCurve.Evaluate(time) > On)));
    }
}
