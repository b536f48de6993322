using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests.Hud;

/// <summary>A player's hero goes nowhere that no press has sent it, and the newest press wins.</summary>
public sealed unsafe class ObedienceTests : PlayedMatch
{
    /// <summary>A place far from the fight, for everybody who has no part in it.</summary>
    private static readonly FPVector2 Away = new(90, 40);

    private readonly List<string> _faults = [];
    private FPVector2 _place;
    private Hands _hands = null!;
    private Character* _first;
    private Character* _second;

    [Theory]
    [InlineData("tracker", "keys and mouse", 60)]
    [InlineData("pyro", "gamepad", 60)]
    [InlineData("duskraptor", "fingers", 60)]
    [InlineData("dilophosaurus", "keys and mouse", 30)]
    [InlineData("carnotaurus", "gamepad", 30)]
    [InlineData("scientist", "fingers", 30)]
    public void AHeroIsInItsPlayersHand(string hero, string hands, int framesPerSecond)
    {
        Open(hero);
        SecondsPerFrame = 1f / framesPerSecond;
        _hands = Hands.Of(hands);
        _place = Hero->Transform2D.Position;
        FindEnemies();

        StayWhenTheLastEnemyHasFallen();
        TurnOnWhoeverIsNear();
        GiveUpWhoeverIsGone();
        AttackAfterATapOnTheWalk();
        WalkOnAfterATapOnTheWalk();
        TurnOnTheWantedKind();
        LetAnAttackWaitAloneForWhoeverComes();
        Assert.True(_faults.Count == 0, string.Join('\n', _faults));
    }

    [Fact]
    public void WhatIsPressedInTheAirBringsNobodyBackWhoIsSteeredOn()
    {
        OpenWithAllAbilities("duskraptor");
        Stage(new(-3, 0), Away);
        Devices.PressKey(Key.D);
        Devices.MoveMouse(ScreenPointOf(new(9, 0)));
        Devices.PressKey(Key.Q);
        Play(0.25f);
        Devices.ReleaseKey(Key.Q);
        Until(() => Hero->CharacterStatus.BeingMovedByAbility, 1);
        Tap(Key.E);
        Until(() => !Hero->CharacterStatus.BeingMovedByAbility, 1);
        Play(0.2f);
        Devices.ReleaseKey(Key.D);
        var landed = Hero->Transform2D.Position;
        Play(2);
        Assert.True(Hero->Transform2D.Position.X >= landed.X);
    }

    [Fact]
    public void AnAbilitySendsNobodyBackIntoAFightOrOnToTheNext()
    {
        OpenWithAllAbilities("duskraptor");

        Stage(new(3, 0), Away);
        _hands.Attack();
        Play(0.5f);
        Devices.PressKey(Key.Q);
        Play(0.25f);
        Devices.MoveMouse(ScreenPointOf(new(-9, 0)));
        Play(0.05f);
        var start = Hero->Transform2D.Position;
        Devices.ReleaseKey(Key.Q);
        Play(2.5f);
        Check(!Hero->IsAutoAttacking && Hero->Transform2D.Position.X < start.X - 5, "It has leapt out of a fight, and runs back into it");

        Stage(new(8, 0), new(18, 0));
        Tap(Key.E);
        Play(0.2f);
        Kill(_first, _second);
        Play(2.5f);
        Check(WayFrom(_place) < 7, "Another has killed whom the ability was for, and it takes that to the next enemy");

        Stage(new(2, 0), new(15, 0));
        Hero->AbilityStatus.SpecialAbilityCooldownTimers[1] = 0;
        _hands.Attack();
        for (var frame = 0; frame < 120 && !Hero->AbilityStatus.AbilityUseLocked; frame++)
            Play(0);
        Tap(Key.E);
        Kill(_first, Hero);
        Play(2.5f);
        Check(WayFrom(_place) < 7, "Pressed during the last blow, the ability takes it to the next enemy");

        // Keys still fight while they could also spend a point.
        Hero->CharacterStatus.Stats.XP = 1;
        Stage(new(3, 0), Away);
        Tap(Key.U);
        Tap(Key.Space);
        Play(0.2f);
        Check(Controls.InUpgradeMode && Hero->IsAutoAttacking, "It doesn't attack while an upgrade is offered");
        Assert.True(_faults.Count == 0, string.Join('\n', _faults));
    }

    [Fact]
    public void WhoeverChargesIntoAnEnemyFightsOnWithIt()
    {
        OpenWithAllAbilities("carnotaurus");
        Stage(new(3, 0), Away);
        _hands.Attack();
        Play(0.5f);
        Tap(Key.Q);
        Play(1.5f);
        Assert.True(Hero->AbilityStatus.SpecialAbilityCooldownTimers[0] > 0);
        Assert.True(Hero->IsAutoAttacking && Hero->Target.Ref == _first->EntityRef);
    }

    private void OpenWithAllAbilities(string hero)
    {
        Open(hero);
        _hands = Hands.Of("keys and mouse");
        _place = Hero->Transform2D.Position;
        FindEnemies();
        for (var i = 0; i < 2; i++)
            (Hero->AbilityStatus.AbilityLevels[i + 1], Hero->AbilityStatus.SpecialAbilityLocked[i]) = (0, false);
    }

    private void StayWhenTheLastEnemyHasFallen()
    {
        foreach (var isHammering in new[] { false, true })
        {
            Stage(new(3, 0), new(18, 0));
            _hands.Attack();
            Play(0.6f);
            for (var press = 0; press < 4; press++)
            {
                Play(0.35f);
                if (isHammering)
                    _hands.Attack();
                if (press == 2)
                    Kill(_first, Hero);
            }
            Play(2);
            Check(!Hero->IsAutoAttacking && WayFrom(_place) < 7, $"It goes for the next enemy, {(isHammering ? "hammered on" : "untouched")}");
        }
        _hands.Attack();
        Play(0.3f);
        Check(Hero->Target.Ref == _second->EntityRef, "A new press doesn't send it there");

        // One of these presses comes in the very tick in which the enemy dies.
        Stage(new(3, 0), new(18, 0));
        for (var press = 0; press < 30 && !_first->CharacterStatus.IsDead; press++)
        {
            _first->CharacterStatus.Health = 1;
            _hands.Attack();
        }
        Play(1);
        Check(!Hero->IsAutoAttacking, "Hammered on as the enemy falls, it goes for the next one");
    }

    private void TurnOnWhoeverIsNear()
    {
        Stage(new(2, 0), new(5, 1));
        _hands.Attack();
        Play(1);
        Kill(_first, Hero);
        var start = Hero->Transform2D.Position;
        Play(2);
        Check(Hero->IsAutoAttacking && Hero->Target.Ref == _second->EntityRef, "It doesn't go on with an enemy beside it");
        for (var step = 0; step < 40; step++)
        {
            _second->Transform2D.Position.X += FP.Half;
            Play(0.05f);
        }
        Play(1);
        Check(!Hero->IsAutoAttacking && WayFrom(start) < 6, "It runs after somebody whom its player hasn't chosen");
    }

    private void GiveUpWhoeverIsGone()
    {
        Stage(new(14, 0), Away);
        _hands.Attack();
        Play(0.2f);
        Kill(_first, Hero);
        var start = Hero->Transform2D.Position;
        Play(2);
        Check(WayFrom(start) < 4, "It walks to a corpse");

        Stage(new(6, 0), Away);
        _hands.Attack();
        Play(0.3f);
        _first->Transform2D.Position = Away;
        Play(3);
        start = Hero->Transform2D.Position;
        _first->Transform2D.Position = start + new FPVector2(16, 0);
        Play(1);
        Check(WayFrom(start) < 1, "It sets out again when an enemy comes back whom it had lost");
    }

    private void AttackAfterATapOnTheWalk()
    {
        foreach (var (gap, delay) in new[] { (5, 0.05f), (8, 0.05f), (8, 0.2f), (8, 0.6f), (-5, 0.05f) })
        {
            Stage(new(gap, 0), Away);
            _hands.Walk(Vector2.UnitX);
            Play(0.1f);
            _hands.Attack();
            Play(delay);
            _hands.Stop();
            Play(2);
            var isStriking = Hero->IsAutoAttacking && Hero->AbilityStatus.BasicAbilityCooldownTimer > -FP.Half;
            Check(isStriking, $"Tapped at {gap} m and stopped {delay} s later, it stands idle");
        }
    }

    private void WalkOnAfterATapOnTheWalk()
    {
        Stage(new(-4, 0), Away);
        _hands.Walk(Vector2.UnitX);
        Play(0.1f);
        _hands.Attack();
        Play(0.8f);
        _hands.Stop();
        Play(0.5f);
        var start = Hero->Transform2D.Position;
        Play(1);
        Check(WayFrom(start) < 1, "It runs back to a fight that its player has left");
    }

    private void LetAnAttackWaitAloneForWhoeverComes()
    {
        Stage(Away - _place, Away);
        (Hero->AbilityStatus.AbilityLevels[1], Hero->AbilityStatus.SpecialAbilityLocked[0]) = (0, false);
        _hands.Walk(Vector2.UnitX);
        Play(0.2f);
        _hands.Attack();
        _hands.TapFirstAbility();
        Play(0.1f);
        Check(Hero->AbilityStatus.SpecialAbilityCooldownTimers[0] > 0, "An attack that finds nobody holds up the next press");
        _hands.Stop();
    }

    private void TurnOnTheWantedKind()
    {
        var creature = Foe("grazer");
        var camp = creature->Transform2D.Position;
        Stage(Away - _place, Away);
        creature->Transform2D.Position = _place + new FPVector2(3, 0);
        Until(() => creature->VisionStatus.VisibleToBlueTeam, 1);
        _hands.Attack();
        Play(1);
        _first->Transform2D.Position = Hero->Transform2D.Position + new FPVector2(0, -3);
        Play(0.5f);
        _hands.Attack();
        Check(Hero->Target.Ref == creature->EntityRef, "It leaves a creature without being told");
        _first->Transform2D.Position = Hero->Transform2D.Position + new FPVector2(0, -3);
        Controls.ChangeTargetType(InputTargetType.Hero);
        Play(0.2f);
        Check(Hero->Target.Ref == _first->EntityRef, "Told to attack heroes first, it goes on with a creature");
        creature->Transform2D.Position = camp;
    }

    private void Check(bool holds, string fault)
    {
        if (!holds)
            _faults.Add($"{fault}: {WayFrom(_place):F1} from its place.");
    }

    private static float WayFrom(FPVector2 start) => FPVector2.Distance(start, Hero->Transform2D.Position).AsFloat;

    /// <summary>The hero stands at rest in its place, and two enemies that far from it.</summary>
    private void Stage(FPVector2 first, FPVector2 second)
    {
        _hands.Stop();
        _first->Transform2D.Position = _second->Transform2D.Position = Away;
        Play(1.5f);
        if (_first->CharacterStatus.IsDead)
            _first->CharacterData.CharacterRespawned(LockstepGame.Frame!, _first);
        (Hero->Transform2D.Position, Hero->DynamicBody.Velocity) = (_place, default);
        (Hero->IsAutoAttacking, Hero->Target, Hero->QueuedAbility) = (false, EntityRefContainer.Null, default);
        _first->Transform2D.Position = _place + first;
        _second->Transform2D.Position = second == Away ? Away : _place + second;
        Until(() => _first->VisionStatus.VisibleToBlueTeam, 1);
    }

    /// <summary>Nobody dies while time passes, and bots stand still.</summary>
    private void Play(float seconds)
    {
        for (var passed = 0f; passed <= seconds; passed += SecondsPerFrame)
        {
            var all = LockstepGame.Frame!.GetAllCharacters();
            while (all.Next())
            {
                var hero = all.Current;
                if (hero->CharacterData is not HeroData || hero->CharacterStatus.IsDead)
                    continue;
                hero->CharacterStatus.Health = 500;
                if (hero == Hero)
                    continue;
                (hero->CharacterStatus.MovementStatusEffect, hero->DynamicBody.Velocity) = (new() { Duration = 1 }, default);
                // A leap or a charge would move the hero all the same.
                (hero->AbilityStatus.SpecialAbilityCooldownTimers[0], hero->AbilityStatus.SpecialAbilityCooldownTimers[1]) = (1, 1);
                if (hero != _first && hero != _second)
                    hero->Transform2D.Position = Away;
            }
            Frames(1);
        }
    }

    private void FindEnemies()
    {
        var all = LockstepGame.Frame!.GetAllCharacters();
        while (all.Next())
        {
            var hero = all.Current;
            if (hero->CharacterData is not HeroData || hero->CharacterStatus.Team == Hero->CharacterStatus.Team)
                continue;
            _second = _first;
            _first = hero;
        }
    }
}
