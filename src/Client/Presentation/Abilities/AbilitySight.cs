using System.Numerics;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Decides whether the player's team sees an ability.</summary>
internal static unsafe class AbilitySight
{
    public static bool IsVisible(Ability* ability)
    {
        if (ability == null)
            return true;
        var frame = LockstepGame.Frame!;
        if (frame.GetKillstreak(ability->Sender) != null)
            return true;
        var owner = frame.GetCharacter(ability->Sender);
        if (owner != null && owner->CharacterStatus.Team == ViewHelper.localTeam)
            return true;
        // The match doesn't work out who sees a blow, charge or jump. Whoever sees its user does.
        if (owner != null && ability->AbilityData.Type() is AbilityType.Melee or AbilityType.Movement)
            return CharacterViewVisionHandler.VisibleCheck(owner);
        return ViewHelper.localTeam switch
        {
            Team.Red => ability->AbilityResources.VisibleToRedTeam,
            Team.Blue => ability->AbilityResources.VisibleToBlueTeam,
            Team.None => true,
            _ => false,
        };
    }

    /// <summary>Where an area is about to strike. It moves with its user until then, if the user may keep walking.</summary>
    public static Vector3 PlaceOf(Ability* ability) =>
        ability->AbilityData is AOEAbilityData { AttackSequenceData.StopMovement: false } && !ability->AbilityResources.HasTriggered
            && ability->Sender.TryGetPrefabInstance(out var sender)
            ? sender.Transform.Position
            : ability->Transform2D.Position.ToWorld();

    /// <summary>The side that an ability fights for; a killstreak's shots fight for whoever called it.</summary>
    public static Team TeamOf(Ability* ability)
    {
        var frame = LockstepGame.Frame!;
        var killstreak = frame.GetKillstreak(ability->Sender);
        var owner = frame.GetCharacter(killstreak == null ? ability->Sender : killstreak->owner);
        return owner == null ? Team.None : owner->CharacterStatus.Team;
    }
}
