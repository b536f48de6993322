using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Brakka.Helpers;

/// <summary>
/// Checks what stands between two points. Walls block everything. The enemy's gates block attacks but not sight. Brush
/// hides a character that hasn't revealed itself, but stops no attack.
/// </summary>
public static unsafe partial class TargetingHelper
{
    public static readonly int WallLayer = Layers.Mask(Layers.Wall, Layers.OuterWall);
    public static readonly int OuterWallOnlyLayer = Layers.Mask(Layers.OuterWall);

    private static readonly int BrushLayer = Layers.Mask(Layers.Brush);
    private static readonly int RedTeamLayerMask = WallLayer | Layers.Mask(Layers.BlueGate);
    private static readonly int BlueTeamLayerMask = WallLayer | Layers.Mask(Layers.RedGate);
    private static readonly int NoTeamLayerMask = RedTeamLayerMask | BlueTeamLayerMask;

    /// <summary>The team sees the target, and the character could attack it from within its own sight.</summary>
    public static bool HasVision(Character* self, Character* target, Frame frame) =>
        IsSeenBy(self->CharacterStatus.Team, target) && CharacterCanSeeTarget(frame, self, target, SightRange, targetingCheck: true);

    public static bool IsSeenBy(Team team, Character* target) => team switch
    {
        Team.None => target->VisionStatus.VisibleToNoneTeam,
        Team.Blue => target->VisionStatus.VisibleToBlueTeam,
        Team.Red => target->VisionStatus.VisibleToRedTeam,
        _ => false,
    };

    public static bool InAttackRange(Frame frame, Character* c, Character* tar, FP range) =>
        CharacterCanSeeTarget(frame, c, tar, range, targetingCheck: true);

    /// <param name="targetingCheck">Set for attacks, clear for sight.</param>
    public static bool CharacterCanSeeTarget(Frame frame, Character* self, Character* target, FP range, bool targetingCheck)
    {
        var from = self->Transform2D.Position;
        var to = target->Transform2D.Position;
        if (FPVector2.Distance(to, from) > range + Radius(self) + Radius(target))
            return false;

        var mask = targetingCheck ? TeamMask(self->CharacterStatus.Team) : WallLayer;
        if (!targetingCheck && target->VisionStatus.RevealTimer <= 0)
            mask |= BrushLayer;
        // A gate's own layer blocks attacks, so when the target is a gate, only the walls in front of it count.
        return target->CharacterData.SubType() == CharacterSubType.Gate
            ? IsFreeOfWalls(frame, from, to, mask)
            : IsClear(frame, from, to, mask);
    }

    /// <summary>Nothing that stops this character stands on the straight way to a point.</summary>
    public static bool CharacterCanSeeTargetPosition(Frame frame, Character* self, FPVector2 target) =>
        IsClear(frame, self->Transform2D.Position, target, TeamMask(self->CharacterStatus.Team));

    public static bool CampCanSeeTarget(Frame frame, Camp* self, Character* target, FP range)
    {
        var from = self->Transform2D.Position;
        var to = target->Transform2D.Position;
        return FPVector2.Distance(to, from) - Radius(target) <= range
            && IsClear(frame, from, to, target->VisionStatus.RevealTimer <= 0 ? NoTeamLayerMask | BrushLayer : NoTeamLayerMask);
    }

    public static bool CharacterCanSeeAbility(Frame frame, Character* self, Ability* target, FP range) =>
        FPVector2.Distance(target->Transform2D.Position, self->Transform2D.Position) - Radius(self) <= range
        && IsClear(frame, self->Transform2D.Position, target->Transform2D.Position, WallLayer);

    public static bool CampCanSeeAbility(Frame frame, Camp* self, Ability* target, FP range) =>
        FPVector2.Distance(target->Transform2D.Position, self->Transform2D.Position) <= range
        && IsClear(frame, self->Transform2D.Position, target->Transform2D.Position, NoTeamLayerMask);

    /// <summary>No part of the map lies between the points; characters never block.</summary>
    public static bool HasLineOfSight(Frame frame, FPVector2 source, FPVector2 target) =>
        IsFreeOfWalls(frame, source, target, Layers.All);

    public static bool HasLineOfSight_NoBrush(Frame frame, FPVector2 source, FPVector2 target) =>
        IsFreeOfWalls(frame, source, target, WallLayer);

    internal static FP Radius(Character* character) => character->CharacterData.GetStatsForLevel(character).ShapeConfig?.CircleRadius ?? 0;

    private static int TeamMask(Team team) => team switch
    {
        Team.Red => RedTeamLayerMask,
        Team.Blue => BlueTeamLayerMask,
        _ => NoTeamLayerMask,
    };

    private static bool IsClear(Frame frame, FPVector2 from, FPVector2 to, int mask)
    {
        using var hits = frame.Scene.Linecast(from, to, mask, QueryOptions.None);
        return hits.Count == 0;
    }

    private static bool IsFreeOfWalls(Frame frame, FPVector2 from, FPVector2 to, int mask)
    {
        using var hits = frame.Scene.Linecast(from, to, mask, QueryOptions.SkipDynamics);
        return hits.Count == 0;
    }
}
