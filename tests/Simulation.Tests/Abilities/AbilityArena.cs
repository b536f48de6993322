using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.Tests.Abilities;

/// <summary>
/// A row of heroes along the x axis: the user of the ability at 0, an ally at 3, enemies at 6 and 9. The ability under
/// test is the user's first special one and is aimed to the right.
/// </summary>
internal sealed unsafe class AbilityArena
{
    public const int User = 0;
    public const int Ally = 1;
    public const int Enemy = 2;
    public const int FarEnemy = 3;

    public static readonly string[] Names = ["user", "ally", "enemy", "far enemy"];

    private readonly TestArena _arena = new();

    public AbilityArena(AbilityData ability, params StaticCollider[] walls)
    {
        Ability = _arena.Add(ability);
        _arena.Map.StaticColliders = walls;
        var hero = _arena.Add(new HeroData
        {
            Mass = 1,
            defaultStats = _arena.Hero.defaultStats,
            BasicAbility = ability,
            SpecialAbilities = [ability, ability],
        });
        foreach (var team in new[] { Team.Blue, Team.Blue, Team.Red, Team.Red })
            _arena.AddPlayer(team, hero);
    }

    public AbilityData Ability { get; }
    public TestArena Match => _arena;
    public Frame Frame => _arena.Frame;

    public Character* this[int seat] => _arena.HeroOf(seat);

    public AbilityArena Play()
    {
        _arena.Play();
        for (var seat = 0; seat < Names.Length; seat++)
        {
            this[seat]->Transform2D = new(new(3 * seat, 0), -FP.PiOver2);
            this[seat]->AbilityStatus.SpecialAbilityLocked = default;
            this[seat]->AbilityStatus.AbilityLevels = default;
            this[seat]->VisionStatus.ShowTo(Team.Blue);
            this[seat]->VisionStatus.ShowTo(Team.Red);
        }
        return this;
    }

    /// <summary>Presses the button once, then lets the match run until the ability is over.</summary>
    /// <returns>Who was struck, in order; "wall" for a part of the map.</returns>
    public string[] Use(FPVector2 aim)
    {
        Press(aim);
        var struck = new List<string>();
        for (var tick = 0; tick < 600; tick++)
        {
            _arena.Tick();
            foreach (var hit in _arena.Raised<EventOnAbilityHit>())
                struck.Add(NameOf(hit.entityHit));
            if (!Frame.GetAllAbilities().Next())
                return [.. struck];
        }
        throw new InvalidOperationException("The ability never ended.");
    }

    public void Press(FPVector2 aim)
    {
        _arena.Inputs[User] = new() { Ability1 = true, AbilityAim = aim };
        _arena.Tick();
        _arena.Inputs[User] = default;
    }

    private string NameOf(EntityRef struck)
    {
        for (var seat = 0; seat < Names.Length; seat++)
            if (this[seat]->EntityRef == struck)
                return Names[seat];
        return struck == EntityRef.None ? "wall" : struck.ToString();
    }
}
