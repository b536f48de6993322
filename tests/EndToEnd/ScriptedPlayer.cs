using System.Numerics;
using Thornmaw.Client;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.EndToEnd;

/// <summary>Plays a match with keys or thumbs alone: goes for the next building, fights what stands in the way, learns what it can.</summary>
internal sealed unsafe class ScriptedPlayer(Grip grip)
{
    // Ten decisions a second are what quick fingers do.
    private const int Pause = 6;
    private const int FightingDistance = 9;

    private readonly PathSearch _search = new();
    private int _frame;
    private bool _isHurt;

    public void Act()
    {
        if (_frame++ % Pause != 0)
            return;
        grip.Release();
        var hero = ViewHelper.GetLocalLockstepCharacter();
        if (hero == null || hero->CharacterStatus.IsDead)
        {
            grip.Walk(Vector2.Zero);
            return;
        }
        Learn();
        if (Objects.Find<KillstreakButtonHandler>() is { IsInteractable: true })
            Tap(Grip.Control.Killstreak);
        // A hero who is nearly dead goes home, where wounds heal.
        var health = hero->CharacterStatus.Health / hero->CharacterData.MaxHealth(LockstepGame.Frame!, hero);
        _isHurt = health < FP.Parse(_isHurt ? "0.9" : "0.35");
        if (_isHurt)
        {
            grip.Walk(DirectionTo(hero->Transform2D.Position, hero->AICharacterStatus.SpawnLocation));
            return;
        }
        var enemy = Nearest(hero, anything: true);
        if (enemy != null && Distance(hero, enemy) < FightingDistance)
            Fight(hero);
        else if (Foremost(hero) is var friend && friend != null)
            grip.Walk(Distance(hero, friend) < 3 ? Vector2.Zero : DirectionTo(hero->Transform2D.Position, friend->Transform2D.Position));
        else if (Nearest(hero, anything: false) is var goal && goal != null)
            grip.Walk(DirectionTo(hero->Transform2D.Position, goal->Transform2D.Position));
    }

    /// <summary>The team mate who is farthest ahead, to fight together with; null when all others are dead.</summary>
    private static Character* Foremost(Character* hero)
    {
        Character* foremost = null;
        var all = LockstepGame.Frame!.GetAllCharacters();
        while (all.Next())
        {
            var other = all.Current;
            if (other != hero && !other->CharacterStatus.IsDead && other->CharacterStatus.Team == hero->CharacterStatus.Team
                && other->CharacterData.Type() == CharacterType.Hero
                && (foremost == null || other->Transform2D.Position.X > foremost->Transform2D.Position.X))
                foremost = other;
        }
        return foremost;
    }

    private void Learn()
    {
        var controls = Objects.Find<MobaAbilityButtonsManager>()!;
        if (controls.InUpgradeMode)
            Tap(Grip.Control.Upgrades[_frame / Pause / 2 % 3]);
        else if (controls.canUpgrade)
            Tap(Grip.Control.Upgrade);
    }

    private void Fight(Character* hero)
    {
        grip.Walk(Vector2.Zero);
        var abilities = hero->AbilityStatus;
        if (abilities.AbilityLevels[1] >= 0 && abilities.SpecialAbilityCooldownTimers[0] <= 0)
            Tap(Grip.Control.First);
        else if (abilities.AbilityLevels[2] >= 0 && abilities.SpecialAbilityCooldownTimers[1] <= 0)
            Tap(Grip.Control.Second);
        else if (!hero->IsAutoAttacking)
            Tap(Grip.Control.Attack);
    }

    private void Tap(Grip.Control control)
    {
        // Fingers come up before they go down again.
        if (_frame / Pause % 2 != 0)
            grip.Press(control);
    }

    /// <summary>The nearest enemy that can be seen, or the nearest building that still stands.</summary>
    private static Character* Nearest(Character* hero, bool anything)
    {
        Character* nearest = null;
        var all = LockstepGame.Frame!.GetAllCharacters();
        while (all.Next())
        {
            var other = all.Current;
            if (other->CharacterStatus.IsDead || other->CharacterStatus.Team == hero->CharacterStatus.Team
                || other->CharacterStatus.Team == Team.None
                || (anything ? !other->VisionStatus.VisibleToBlueTeam : other->CharacterData.Type() != CharacterType.Objective))
                continue;
            if (nearest == null || Distance(hero, other) < Distance(hero, nearest))
                nearest = other;
        }
        return nearest;
    }

    private static FP Distance(Character* a, Character* b) =>
        FPVector2.Distance(a->Transform2D.Position, b->Transform2D.Position)
        - (b->DynamicBody.Shape.Kind == ShapeKind.Circle ? b->DynamicBody.Shape.CircleRadius : 0);

    /// <summary>Along the way points of the map, which know its walls.</summary>
    private Vector2 DirectionTo(FPVector2 from, FPVector2 to)
    {
        var nodes = LockstepGame.Frame!.Global->PathfindingData!.Nodes;
        var (start, end) = (PathfindingHelper.FindClosestNode(nodes, from), PathfindingHelper.FindClosestNode(nodes, to));
        var next = to;
        if (start != end && _search.Find(nodes, start, end, avoidBossArea: false))
            next = nodes[_search.Path[0]].Position;
        var way = (next - from).Normalized;
        return new(way.X.AsFloat, way.Y.AsFloat);
    }
}
