using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>The characters that belong with the one that the local hero attacks.</summary>
internal static unsafe class TargetedSquad
{
    /// <summary>Heroes are their own squad, their pets belong to it, and the mobs of a camp share one.</summary>
    public static bool Contains(EntityRef entity)
    {
        var hero = ViewHelper.GetLocalLockstepCharacter();
        if (hero == null || hero->CharacterStatus.IsDead || hero->Target.IsNull)
            return false;
        var frame = LockstepGame.Frame!;
        var target = frame.GetCharacter(hero->Target);
        var own = frame.GetCharacter(entity);
        return target != null && own != null && !own->CharacterStatus.IsDead && SquadOf(frame, target) == SquadOf(frame, own);
    }

    private static EntityRef SquadOf(Frame frame, Character* character)
    {
        var squad = character->CharacterData.GetSquadRef(frame, character);
        return squad.IsNull ? character->EntityRef : squad.Ref;
    }
}
