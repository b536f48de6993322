using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client.DevScenes;

/// <summary>Keeps all heroes alive and together at one camp, so that they fight for as long as anybody watches.</summary>
internal sealed unsafe class Brawl : Behaviour
{
    private static readonly FPVector2 Camp = new(-34, 13);
    private static readonly FP Reach = 8;

    protected override void OnFrame()
    {
        if (LockstepGame.Frame is not { } frame || frame.Global->GameController.State != GameState.Running)
            return;
        var characters = frame.GetAllCharacters();
        while (characters.Next())
        {
            var hero = characters.Current;
            if (hero->CharacterData.Type() != CharacterType.Hero || hero->CharacterStatus.IsDead)
                continue;
            hero->CharacterStatus.Health = hero->CharacterData.MaxHealth(frame, hero);
            if (FPVector2.Distance(hero->Transform2D.Position, Camp) > Reach)
                hero->Transform2D.Position = Camp + new FPVector2((int)hero->Player - 3, hero->CharacterStatus.Team == Team.Blue ? -3 : 3);
        }
    }
}
