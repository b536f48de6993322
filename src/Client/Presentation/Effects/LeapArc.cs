using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Lifts a body while its character jumps. In the match a jump stays on the ground and passes through walls.</summary>
public sealed unsafe class LeapArc : Behaviour
{
    /// <summary>Metres of height for each metre of a jump's length.</summary>
    private const float Steepness = 0.3f;

    /// <summary>Metres a second after the jump has ended in the match: a view lands a little later than its character.</summary>
    private const float FallSpeed = 16;

    public EntityPrefabRoot root = null!;

    private float _length;

    protected override void OnLateFrame()
    {
        var height = MathF.Max(Transform.LocalPosition.Y - FallSpeed * Clock.FrameTime, 0);
        if (FindLanding() is { } landing)
        {
            var left = Vector3.Distance(root.Transform.Position, landing);
            _length = MathF.Max(_length, MathF.Max(left, 0.01f));
            height = 4 * Steepness * left * (1 - left / _length);
        }
        else
            _length = 0;
        if (height != Transform.LocalPosition.Y)
            Transform.LocalPosition = new(0, height, 0);
    }

    private Vector3? FindLanding()
    {
        var frame = LockstepGame.Frame;
        var character = frame == null ? null : frame.GetCharacter(root.EntityRef);
        // When the match is over, a jump doesn't go on, but its body still has to come down.
        if (character == null || !character->CharacterStatus.BeingMovedByAbility || frame!.Global->GameController.State == GameState.Ended)
            return null;
        var abilities = frame.GetAllAbilities();
        while (abilities.Next())
        {
            var ability = abilities.Current;
            if (ability->Sender == root.EntityRef && ability->AbilityData is MovementAbilityData { MovementAbilityType: MovementAbilityType.Jump })
                return ability->AbilityResources.EndPosition.ToWorld();
        }
        return null;
    }
}
