using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Notices players who are away. The AI plays for them until they are back.</summary>
public static unsafe class InputHelper
{
    public static void TimeoutCheck(Frame frame)
    {
        if (frame.RuntimeConfig.isCampaignEnabled)
            return;
        var characters = frame.GetAllCharacters();
        while (characters.Next())
            if (characters.Current->CharacterData is HeroData)
                PlayerTimeoutCheck(frame, characters.Current);
    }

    public static void PlayerTimeoutCheck(Frame frame, Character* hero)
    {
        int seat = hero->Player;
        if ((uint)seat >= GameController.PlayersConnectionStatusSize)
            return;
        ref var status = ref frame.Global->GameController.PlayersConnectionStatus[seat];
        if (IsActive(frame.GetPlayerInput(hero->CharacterStatus.RuntimeIndex)))
        {
            status.PlayerTimeoutCounter = 0;
            if (status.PlayerWarned)
                WelcomeBack(frame, hero, seat, ref status);
            return;
        }

        // The time doesn't count while the hero is dead, because its player has nothing to steer.
        if (hero->CharacterStatus.IsDead)
            return;
        status.PlayerTimeoutCounter += frame.DeltaTime;
        if (!status.PlayerWarned && status.PlayerTimeoutCounter > frame.Rules.PlayerAFKWarningTime)
        {
            status.PlayerWarned = true;
            frame.Events.OnPlayerAFKWarned(seat);
            if (hero->AICharacterStatus.IsAI)
                return;
            HandOverToAI(frame, hero);
        }
        if (!status.PlayerKicked && status.PlayerTimeoutCounter > frame.Rules.PlayerAFKTimeout)
        {
            status.PlayerKicked = true;
            frame.Events.OnPlayerAFKKicked(seat);
        }
    }

    private static bool IsActive(Input* input) =>
        input->TapPing.IsDown
        || input->Ability0.WasPressed
        || input->Ability1.WasPressed
        || input->Ability2.WasPressed
        || input->killstreakInput.KillstreakButton.WasPressed
        || input->Movement != FPVector2.Zero;

    private static void WelcomeBack(Frame frame, Character* hero, int seat, ref PlayerConnectionStatus status)
    {
        status.PlayerWarned = false;
        status.PlayerKicked = false;
        frame.Events.OnPlayerAFKReturn(seat);
        if (!hero->AICharacterStatus.IsAI)
            return;
        hero->AICharacterStatus.IsAI = false;
        // Wherever the AI was taking the hero, from now on it only finishes the fight around the place where it stands.
        hero->AITarget = new() { Position = hero->Transform2D.Position };
        frame.Signals.OnDestroyAI(hero->EntityRef);
    }

    private static void HandOverToAI(Frame frame, Character* hero)
    {
        hero->Owner = new() { IsNull = true, Ref = hero->EntityRef };
        hero->AICharacterStatus.IsAI = true;
        hero->AITarget.IsNull = true;
        hero->AICharacterStatus.LastDamaged.IsNull = true;
        hero->AICharacterStatus.AIPathfindingPoints.IsNull = true;
        frame.Signals.OnCreateAI(hero->EntityRef);
    }
}
