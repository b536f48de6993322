using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests.Hud;

/// <summary>In a fight, a press that comes a moment too early counts as soon as the hero is free.</summary>
public sealed unsafe class PressTests : PlayedMatch
{
    private FPVector2 _place;
    private Character* _enemy;

    [Theory]
    [InlineData("tracker")]
    [InlineData("pyro")]
    [InlineData("duskraptor")]
    [InlineData("dilophosaurus")]
    [InlineData("carnotaurus")]
    [InlineData("scientist")]
    public void TwoAbilitiesPressedOneAfterTheOtherBothGoOff(string hero)
    {
        OpenFight(hero);
        var lost = new List<string>();
        for (var pair = 0; pair < 6; pair++)
        {
            var (first, second, gap) = (pair % 2 == 0 ? Key.Q : Key.E, pair % 2 == 0 ? Key.E : Key.Q, 0.25f + 0.07f * pair);
            Engage();
            Tap(Key.Space);
            Fight(1 + 0.13f * pair);
            Tap(first);
            Fight(gap);
            Tap(second);
            Fight(1.2f);
            if (Hero->AbilityStatus.SpecialAbilityCooldownTimers[0] <= 0 || Hero->AbilityStatus.SpecialAbilityCooldownTimers[1] <= 0)
                lost.Add($"{first}, {gap:F2} s later {second}");
        }
        Assert.Empty(lost);
    }

    [Fact]
    public void OnePressLeadsToAnAttackAtAnyMoment()
    {
        OpenFight("tracker");
        foreach (var moment in new[] { "ready", "cooling down", "locked", "after an ability", "walking", "target lost" })
        {
            Engage();
            switch (moment)
            {
                case "cooling down":
                    Hero->AbilityStatus.BasicAbilityCooldownTimer = 1;
                    break;
                case "locked":
                    (Hero->AbilityStatus.AbilityUseLocked, Hero->AbilityStatus.AbilityUseLockedTimer) = (true, FP.One * 3 / 2);
                    break;
                case "after an ability":
                    Tap(Key.Q);
                    break;
                case "walking":
                    Devices.PressKey(Key.A);
                    Fight(0.1f);
                    break;
                case "target lost":
                    // The hero is still after a target in the enemy's base, while another enemy stands right here.
                    var lost = Foe("nexus");
                    (Hero->IsAutoAttacking, Hero->Target) = (true, lost->EntityRef);
                    Hero->AICharacterStatus.LastKnownTargetLocation = _place;
                    Fight(0.5f);
                    break;
            }
            Tap(Key.Space);
            Devices.ReleaseKey(Key.A);
            var blows = 0;
            for (var (frame, last) = (0, FP.Zero); frame < 180; frame++)
            {
                Fight(0);
                var cooldown = Hero->AbilityStatus.BasicAbilityCooldownTimer;
                blows += frame > 0 && cooldown > last ? 1 : 0;
                last = cooldown;
            }
            Assert.True(blows >= 1, $"One press, {moment}: no attack.");
        }

        // A player who walks away in the meantime no longer wants the attack.
        Engage();
        Hero->AbilityStatus.BasicAbilityCooldownTimer = 1;
        Tap(Key.Space);
        Devices.PressKey(Key.A);
        Fight(0.3f);
        Devices.ReleaseKey(Key.A);
        Fight(1.5f);
        Assert.True(Hero->AbilityStatus.BasicAbilityCooldownTimer < 0);
    }

    [Fact]
    public void AHeldAttackGoesOnWhereTheHeroStops()
    {
        OpenFight("tracker");
        Engage();
        Devices.PressKey(Key.Space);
        Devices.PressKey(Key.A);
        Fight(0.5f);
        Assert.False(Hero->IsAutoAttacking);
        Devices.ReleaseKey(Key.A);
        Fight(0.2f);
        Assert.True(Hero->IsAutoAttacking);
    }

    [Fact]
    public void WhoeverBesiegesABuildingIsNotTakenForAbsent()
    {
        Open("tracker");
        _enemy = Foe("gate");
        Hero->Transform2D.Position = _enemy->Transform2D.Position - new FPVector2(6, 0);
        Until(() => _enemy->VisionStatus.VisibleToBlueTeam, 2);
        Tap(Key.Space);
        Fight(33);
        Assert.True(Hero->IsAutoAttacking);
        Assert.False(Hero->AICharacterStatus.IsAI);
    }

    [Fact]
    public void ATappedRollLeadsOutOfTheFight()
    {
        OpenFight("tracker");
        Engage();
        _enemy->Transform2D.Position = Hero->Transform2D.Position + new FPVector2(4, 0);
        Assert.InRange(Roll(null).X, -8, -4);
        Engage();
        Assert.InRange(Roll(Key.W).Y, 4, 12);
        _enemy->Transform2D.Position = _place + new FPVector2(60, 0);
        Seconds(1);
        // The hero still faces up.
        Assert.InRange(Roll(null).Y, 4, 8);

        Vector2 Roll(Key? walk)
        {
            Hero->AbilityStatus.SpecialAbilityCooldownTimers[1] = 0;
            var start = Hero->Transform2D.Position;
            // The mouse rests on the enemy, as in any fight.
            Devices.MoveMouse(ScreenPointOf(new(4, 0)));
            if (walk != null)
                Devices.PressKey(walk.Value);
            Tap(Key.E);
            Fight(0.6f);
            if (walk != null)
                Devices.ReleaseKey(walk.Value);
            var way = Hero->Transform2D.Position - start;
            return new(way.X.AsFloat, way.Y.AsFloat);
        }
    }

    private void OpenFight(string hero)
    {
        Open(hero);
        _place = Hero->Transform2D.Position;
        _enemy = Face(4, 0);
        for (var i = 0; i < 2; i++)
            (Hero->AbilityStatus.AbilityLevels[i + 1], Hero->AbilityStatus.SpecialAbilityLocked[i]) = (0, false);
    }

    /// <summary>Both stand face to face, rested.</summary>
    private void Engage()
    {
        Fight(1);
        (Hero->Transform2D.Position, _enemy->Transform2D.Position) = (_place, _place + new FPVector2(4, 0));
        (Hero->IsAutoAttacking, Hero->Target, Hero->QueuedAbility) = (false, EntityRefContainer.Null, default);
        for (var i = 0; i < 2; i++)
            Hero->AbilityStatus.SpecialAbilityCooldownTimers[i] = 0;
        Until(() => _enemy->VisionStatus.VisibleToBlueTeam, 1);
    }

    /// <summary>Nobody dies while time passes.</summary>
    private void Fight(float seconds)
    {
        for (var frame = 0; frame <= seconds * 60; frame++)
        {
            Hero->CharacterStatus.Health = _enemy->CharacterStatus.Health = 500;
            Frames(1);
        }
    }
}
