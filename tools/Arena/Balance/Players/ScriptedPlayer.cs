using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>Plays a seat of Blue by a simple rule. Subclasses decide now and then what to do; this walks in between.</summary>
internal abstract unsafe class ScriptedPlayer(int seat)
{
    private const int TicksBetweenSteps = 10;

    private readonly WayFinder _ways = new();
    private FPVector2 _stick;

    public int Seat => seat;

    protected virtual int TicksBetweenDecisions => 20;

    /// <summary>Where the player walks to; null while it stands or fights.</summary>
    protected FPVector2? Goal { get; set; }

    public Input Act(Frame frame)
    {
        // The ping keeps a player who is waiting for something from being counted as away.
        var input = new Input { TapPing = true, Movement = _stick };
        var hero = frame.GetCharacter(frame.Global->GameController.AllPlayers[seat]);
        if (hero == null || hero->CharacterStatus.IsDead)
            return input;

        if (frame.Number % TicksBetweenDecisions == 0)
        {
            Decide(frame, hero, ref input);
            CallKillstreak(frame, hero, ref input);
            input.UpgradeInput = new() { Upgrade = hero->CharacterStatus.Stats.XP >= 1, AbilityNum = AbilityToRaise(frame, hero) };
        }
        if (frame.Number % TicksBetweenSteps == 0)
            _stick = Goal is { } goal && FPVector2.Distance(hero->Transform2D.Position, goal) > 1 ? Steer(frame, hero, goal) : default;
        input.Movement = _stick;
        return input;
    }

    protected abstract void Decide(Frame frame, Character* hero, ref Input input);

    protected virtual FPVector2 Steer(Frame frame, Character* hero, FPVector2 goal) => _ways.Direction(frame, hero->Transform2D.Position, goal);

    /// <summary>Stops and attacks, unless the hero already does.</summary>
    protected void Attack(Character* hero, ref Input input)
    {
        Goal = null;
        input.Ability0 = !hero->IsAutoAttacking || hero->Target.IsNull;
    }

    /// <summary>The enemy structure that has to fall next.</summary>
    protected static Character* NextStructure(Frame frame)
    {
        ref var structures = ref frame.Global->ObjectiveController;
        foreach (var reference in (ReadOnlySpan<EntityRefContainer>)[structures.RedShieldGen, structures.RedMiddleGate])
        {
            var structure = frame.GetCharacter(reference);
            if (structure != null && !structure->CharacterStatus.IsDead)
                return structure;
        }
        return frame.GetCharacter(structures.RedNexus);
    }

    protected static FP Distance(Character* one, Character* other) => FPVector2.Distance(one->Transform2D.Position, other->Transform2D.Position);

    /// <summary>Calls the killstreak, if there is one, whenever it is charged, on the enemy structure that opens the way to the end.</summary>
    private static void CallKillstreak(Frame frame, Character* hero, ref Input input)
    {
        if (!ReferenceMapHelper.TryGetPlayerKillstreak(frame, hero, out var killstreak)
            || !killstreak->killstreakBehaviour!.IsActivatible(frame, killstreak, false))
            return;
        input.killstreakInput.KillstreakButton = true;
        input.killstreakInput.target = WeakestEnemy(frame);
        input.killstreakInput.targetLocations = new(NextStructure(frame)->Transform2D.Position.To3D(0));
    }

    private static EntityRef WeakestEnemy(Frame frame)
    {
        Character* weakest = null;
        var all = frame.GetAllCharacters();
        while (all.Next())
        {
            var other = all.Current;
            if (other->CharacterData is HeroData && other->CharacterStatus is { Team: Team.Red, IsDead: false }
                && (weakest == null || other->CharacterStatus.Health < weakest->CharacterStatus.Health))
                weakest = other;
        }
        return weakest == null ? EntityRef.None : weakest->EntityRef;
    }

    /// <summary>The basic attack is what most styles live on, so that comes first; the rest raises the level.</summary>
    private static int AbilityToRaise(Frame frame, Character* hero) =>
        hero->AbilityStatus.AbilityLevels[0] < frame.Rules.UpgradeStats.MaxAbilityLevel - 1 ? 0 : 1 + hero->CharacterStatus.Stats.Level % 2;
}
