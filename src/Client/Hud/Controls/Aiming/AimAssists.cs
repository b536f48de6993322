using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Aims for players who only tap an ability, at the target that the match itself would choose.</summary>
public abstract unsafe class MobaAutoAimAssist : MobaPreviewBase
{
    /// <summary>False while the screen is touched, even if the other hand holds a gamepad: taps have no stick to aim.</summary>
    public static bool IsUsingController() => Devices.LastController == ControllerType.Joystick && Devices.Touches.Count == 0;

    public Character* GetNewAutoTarget()
    {
        var hero = GetHero();
        if (hero == null)
            return null;
        var target = TargetingHelper.GetTarget(LockstepGame.Frame!, hero, hero->CharacterTargeting.TargetType);
        return target.IsNull ? null : LockstepGame.Frame!.GetCharacter(target);
    }

    public void AssistAutoAim(int attackNum, bool enableAimAssist, ref Vector2 aim)
    {
        if (TryAssistAutoAim(attackNum, enableAimAssist, out var found))
            aim = found;
    }

    protected virtual bool TryAssistAutoAim(int attackNum, bool enableAimAssist, out Vector2 aim)
    {
        aim = Vector2.Zero;
        return enableAimAssist;
    }

    protected override void OnEnabled() => MobaAbilityButtonsManager.CheckAutoSkillshot += AssistAutoAim;

    protected override void OnDisabled() => MobaAbilityButtonsManager.CheckAutoSkillshot -= AssistAutoAim;
}

/// <summary>Points straight at the target.</summary>
public sealed unsafe class MobaDirectionalAimAssist : MobaAutoAimAssist
{
    protected override bool TryAssistAutoAim(int attackNum, bool enableAimAssist, out Vector2 aim)
    {
        if (!base.TryAssistAutoAim(attackNum, enableAimAssist, out aim) || IsUsingController()
            || GetPreviewType(attackNum) is not (ShapeKind.Polygon or ShapeKind.Box))
            return false;
        return TargetAim.TryPoint(GetHero(), GetNewAutoTarget(), out aim);
    }
}

/// <summary>Aims an area at the spot where the hero would touch the target.</summary>
public sealed unsafe class MobaGroundTargetAimAssist : MobaAutoAimAssist
{
    protected override bool TryAssistAutoAim(int attackNum, bool enableAimAssist, out Vector2 aim)
    {
        if (!base.TryAssistAutoAim(attackNum, enableAimAssist, out aim) || IsUsingController()
            || GetPreviewType(attackNum) != ShapeKind.Circle)
            return false;
        return TargetAim.TryReach(GetHero(), GetNewAutoTarget(), GetLevelStats(attackNum).Range, out aim);
    }
}

/// <summary>Aims by the right stick. The aim stays where it is when the player lets go of the stick.</summary>
public sealed class MobaControllerAimAssist : MobaAutoAimAssist
{
    /// <summary>In full pushes a second. A stick that springs back is faster.</summary>
    private const float FastestThumb = 6;

    /// <summary>In seconds. While pictures come slower than that, one may show the stick halfway back.</summary>
    private const float LongestFrame = 1 / 30f;

    [ControlName] public string horizontalInputName = "AbilityHorizontal";
    [ControlName] public string verticalInputName = "AbilityVertical";

    /// <summary>How far the stick was pushed, falling no faster than a thumb would draw it back.</summary>
    private float _push;

    private Vector2 Stick => Devices.Player(0).Axis2D(horizontalInputName, verticalInputName);

    private float LeastPush => _push - FastestThumb * MathF.Min(Clock.UnscaledFrameTime, LongestFrame);

    protected override bool TryAssistAutoAim(int attackNum, bool enableAimAssist, out Vector2 aim)
    {
        if (!base.TryAssistAutoAim(attackNum, enableAimAssist, out aim) || !IsUsingController())
            return false;
        var stick = aim = Stick;
        MobaAbilityButtonsManager.UpdateControllerAttackHelperInput?.Invoke(ref aim);
        // A cursor, which the stick only pushes about, stays in its place anyway.
        var springsBack = aim == stick && stick.ClampedToOne().Length() < LeastPush;
        return !springsBack && aim.LengthSquared() > 0.0001f;
    }

    protected override void OnLateFrame() => _push = MathF.Max(Stick.ClampedToOne().Length(), LeastPush);
}

/// <summary>Where to aim to hit somebody, or to get away.</summary>
internal static unsafe class TargetAim
{
    /// <summary>
    /// A dash without damage is an escape. It goes where the hero walks. From a standstill it goes where the hero faces, or
    /// straight away from its target if the hero faces that.
    /// </summary>
    public static bool TryLeave(Character* hero, int ability, Vector2 walk, ref Vector2 aim)
    {
        if (HeroAbilities.Of(hero, ability) is not MovementAbilityData || HeroAbilities.StatsOf(hero, ability).Damage > 0)
            return false;
        aim = walk;
        if (walk != Vector2.Zero)
            return true;
        var ahead = MathHelper.DirectionFromRotation(hero->Transform2D.Rotation);
        aim = new(ahead.X.AsFloat, ahead.Y.AsFloat);
        var frame = LockstepGame.Frame!;
        if (TryPoint(hero, frame.GetCharacter(TargetingHelper.GetTarget(frame, hero, hero->CharacterTargeting.TargetType)), out var danger)
            && Vector2.Dot(aim, danger) > 0)
            aim = -danger;
        return true;
    }

    /// <summary>The direction to the target, with length 1.</summary>
    public static bool TryPoint(Character* hero, Character* target, out Vector2 aim)
    {
        aim = default;
        if (hero == null || target == null)
            return false;
        var way = target->Transform2D.Position - hero->Transform2D.Position;
        if (way == FPVector2.Zero)
            return false;
        aim = Vector2.Normalize(new(way.X.AsFloat, way.Y.AsFloat));
        return true;
    }

    /// <summary>The spot where the hero would touch the target, as a share of the range.</summary>
    public static bool TryReach(Character* hero, Character* target, FP range, out Vector2 aim)
    {
        aim = default;
        if (hero == null || target == null)
            return false;
        var way = target->Transform2D.Position - hero->Transform2D.Position;
        var gap = way.Magnitude - target->DynamicBody.Shape.CircleRadius - hero->DynamicBody.Shape.CircleRadius;
        // A target that already touches the hero is hit on the spot, and an ability without a range stays there anyway.
        if (gap <= 0 || range <= 0)
            return true;
        way = way.Normalized * gap;
        aim = (new Vector2(way.X.AsFloat, way.Y.AsFloat) / range.AsFloat).ClampedToOne();
        return true;
    }
}
