using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Makes a button translucent while it covers somebody whom the player could attack.</summary>
public sealed unsafe class FadeOverFoes : InterfaceBehaviour
{
    private const float FadeDuration = 0.15f;

    /// <summary>The feet, the head and both sides of an ordinary body.</summary>
    private static readonly Vector3[] Body = [new(0, 0.2f, 0), new(0, 2, 0), new(-1.2f, 1, 0), new(1.2f, 1, 0)];

    public CanvasGroup group = null!;
    public float fadedAlpha = 0.4f;

    protected override void OnLateFrame()
    {
        var step = Clock.FrameTime / FadeDuration;
        group.Alpha += Math.Clamp((CoversFoe() ? fadedAlpha : 1) - group.Alpha, -step, step);
    }

    private bool CoversFoe()
    {
        var hero = ViewHelper.GetLocalLockstepCharacter();
        if (hero == null || Camera.Main is not { } camera || Canvas is not { } canvas)
            return false;
        var (overlay, button) = (WorldOverlay.Of(camera, canvas), RectTransform.ScreenRect);
        foreach (var (reference, view) in ViewHelper.EntityRefToCharacterView)
        {
            if (view.IsAlive() && Covers(view.Transform.Position) && IsFoe(hero, LockstepGame.Frame!.GetCharacter(reference)))
                return true;
        }
        return false;

        bool Covers(Vector3 place)
        {
            foreach (var part in Body)
            {
                if (overlay.TryPlace(place + part, out var point) && button.Contains(point * canvas.ScaleFactor))
                    return true;
            }
            return false;
        }
    }

    /// <summary>Hidden enemies don't count, or the button would give them away.</summary>
    private static bool IsFoe(Character* hero, Character* other) =>
        other != null
        && other->CharacterStatus is { IsDead: false, CannotBeAttacked: false }
        && other->CharacterStatus.Team != hero->CharacterStatus.Team
        && TargetingHelper.HasVision(hero, other, LockstepGame.Frame!);
}
