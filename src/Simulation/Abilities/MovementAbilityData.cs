using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A charge or a jump: the ability carries its user to a point or to a target.</summary>
public sealed unsafe class MovementAbilityData : AbilityData
{
    public MovementAbilityType MovementAbilityType;
    public MovementLevelBasedStatsData[]? MovementLevelBasedStatsData;

    public override AbilityType Type() => AbilityType.Movement;

    /// <summary>Only a charge has an enabled body: a jump passes over everybody and strikes where it lands.</summary>
    public override void AbilityAction(Frame frame, Ability* ability, Character* target)
    {
        base.AbilityAction(frame, ability, target);
        var sender = frame.GetCharacter(ability->Sender);
        if (sender == null)
            return;
        sender->CharacterStatus.BeingMovedByAbility = true;
        // The user may have walked on during the wind-up. A charge keeps its direction and length, a jump its landing point.
        var walked = sender->Transform2D.Position - ability->Transform2D.Position;
        ability->Transform2D.Position += walked;
        if (MovementAbilityType != MovementAbilityType.Charge)
            return;
        ability->AbilityResources.EndPosition += walked;
        ability->DynamicBody.Enabled = true;
    }

    /// <summary>A jump that strikes nobody is for getting away.</summary>
    public bool IsEscape => MovementAbilityType == MovementAbilityType.Jump && GetStatsForLevel(0).ShapeConfig is null or { Kind: ShapeKind.None };

    public MovementLevelBasedStatsData GetMovementStatsForLevel(Ability* ability) =>
        LevelTable.At(MovementLevelBasedStatsData, ability->Level, default);
}

/// <summary>How fast a charge or jump is at one ability level.</summary>
public struct MovementLevelBasedStatsData
{
    public FP Speed;
}
