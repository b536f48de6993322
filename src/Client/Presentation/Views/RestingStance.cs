using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>
/// Turns beasts that rest in their camp to the camera, each a little differently. In the match they all face the same way,
/// which shows again as soon as a beast has something to do.
/// </summary>
public sealed unsafe class RestingStance : Behaviour
{
    /// <summary>How far from its place a beast rests at most, when others stand there.</summary>
    private const float HomeRadius = 2.5f;

    public EntityPrefabRoot entityPrefabRoot = null!;
    public Transform body = null!;

    /// <summary>Seconds that a beast takes to turn to where it faces in the match.</summary>
    public float turnDuration = 0.25f;

    private float _rest;

    protected override void OnLateFrame()
    {
        var beast = LockstepGame.Frame is { } frame ? frame.GetCharacter(entityPrefabRoot.EntityRef) : null;
        if (beast == null)
            return;
        _rest = Math.Clamp(_rest + (IsAtRest(beast) ? Clock.FrameTime : -Clock.FrameTime) / turnDuration, 0, 1);
        var own = Transform.Rotation;
        body.Rotation = _rest == 0 ? own : Quaternion.Slerp(own, Rotations.Euler(0, DegreesAtRest(beast), 0), _rest);
    }

    private static bool IsAtRest(Character* beast) =>
        LockstepGame.Frame!.GetCharacter(beast->Target) == null && beast->DynamicBody.Velocity == FPVector2.Zero
        && FPVector2.Distance(beast->Transform2D.Position, beast->AICharacterStatus.SpawnLocation).AsFloat < HomeRadius;

    /// <summary>Half turned to the camera and away from the camp's middle, so that no two heads overlap.</summary>
    private static float DegreesAtRest(Character* beast)
    {
        var camp = LockstepGame.Frame!.GetCamp(beast->Owner);
        var isOnTheLeft = camp != null && beast->Transform2D.Position.X < camp->Transform2D.Position.X;
        return 180 + (isOnTheLeft ? 1 : -1) * (20 + beast->EntityRef._index * 7 % 30);
    }
}
