using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Marks whom the local hero attacks.</summary>
public sealed class AttackTargetReticle : InterfaceBehaviour
{
    public Image reticleIcon = null!;
    public Camera? MainCam;

    private Transform? target;

    /// <summary>The view of the new target, or nothing.</summary>
    public static BrakkaAction<Transform?> SetAttackTarget { get; } = new();

    public bool IsActive { get; private set; }

    public void SetTarget(Transform? newTarget)
    {
        target = newTarget;
        IsActive = reticleIcon.Enabled = newTarget.IsAlive();
    }

    protected override void OnCreated()
    {
        SetAttackTarget.AddListener(SetTarget);
        SetTarget(null);
    }

    protected override void OnDestroyed() => SetAttackTarget.RemoveListener(SetTarget);

    protected override void OnLateFrame()
    {
        if (!IsActive)
            return;
        if (!target.IsAlive() || (MainCam.OrNothing() ?? Camera.Main) is not { } camera || Canvas is not { } canvas)
        {
            SetTarget(null);
            return;
        }
        // Off the screen too, or the icon would stay where the last target was.
        WorldOverlay.Of(camera, canvas).TryPlace(target.Position, out var place);
        reticleIcon.RectTransform.AnchoredPosition = place;
    }
}
