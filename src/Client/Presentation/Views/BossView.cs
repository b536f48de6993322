using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Shows a boss: the wild one of the boss camp, or the tamed one that fights for a team.</summary>
public sealed unsafe class BossView : CharacterView
{
    protected override void Setup()
    {
        base.Setup();
        // The tamed one turns from where the wild one looked.
        if (ViewHelper.EntityRefToCharacterView.Values.OfType<BossView>().FirstOrDefault() is { } wild)
            entityPrefabRoot.Transform.Rotation = wild.characterGraphic!.Transform.Rotation;
    }

    /// <summary>
    /// A wild boss doesn't fall: the same beast lives on in its place, tamed, and has a view of its own. Once that one has
    /// fallen, nothing takes the place of the next.
    /// </summary>
    protected override void Death(EventOnCharacterDeath death)
    {
        if (Find(EntityRef)->CharacterData.SubType() == CharacterSubType.BossMob && !CampTameBoost.HasBossFallen(LockstepGame.Frame!))
            ShowAsDead();
        else
            base.Death(death);
    }
}
