using Thornmaw.Client;
using Thornmaw.Client.Tests.Hud;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.EndToEnd;

/// <summary>A match as one evening sees it, from the first step to the last nexus.</summary>
public sealed class WholeMatchTests : PlayedMatch
{
    [Fact]
    public void APlayerWithAKeyboardWinsAMatch()
    {
        Open("carnotaurus", boosts: new() { HealthMod = 25, AttackMod = 25, ArmorMod = 25, SpeedMod = 10 });
        var (winner, player) = (Team.None, new KeyboardPlayer());
        BrakkaUIMediator.SetWinner.AddListener((_, team) => winner = team);
        for (var frame = 0; frame < 30 * 60 * 60 && winner == Team.None; frame++)
        {
            player.Act();
            unsafe { if (frame % 1200 == 0 && Hero != null) Console.WriteLine($"## {frame / 60}s {Hero->Transform2D.Position} dead {Hero->CharacterStatus.IsDead} hp {Hero->CharacterStatus.Health} k {Hero->CharacterStatus.Stats.Kills} d {Hero->CharacterStatus.Stats.Deaths} lv {Hero->AbilityStatus.AbilityLevels[0]}{Hero->AbilityStatus.AbilityLevels[1]}{Hero->AbilityStatus.AbilityLevels[2]} ai {Hero->AICharacterStatus.IsAI} auto {Hero->IsAutoAttacking} move {Controls.MovementInput} q {Hero->QueuedAbility.AbilityNum} tgt {(Hero->Target.IsNull ? "-" : LockstepGame.Frame!.GetCharacter(Hero->Target)->CharacterData.Name + LockstepGame.Frame!.GetCharacter(Hero->Target)->Transform2D.Position)} lock {Hero->AbilityStatus.AbilityUseLocked} dealt {Hero->CharacterStatus.Stats.DamageDone}"); }
            Frames(1);
        }
        Assert.Equal(Team.Blue, winner);
    }
}
