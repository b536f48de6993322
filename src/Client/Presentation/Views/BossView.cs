using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Shows a boss: the wild one of the boss camp, or the tamed one that fights for a team.</summary>
public sealed unsafe class BossView : CharacterView
{
    /// <summary>A wild boss doesn't fall: the same beast lives on in its place, tamed, and has a view of its own.</summary>
    protected override void Death(EventOnCharacterDeath death)
    {
        if (Find(EntityRef)->CharacterData.SubType() == CharacterSubType.BossMob)
            ShowAsDead();
        else
            base.Death(death);
    }
}
