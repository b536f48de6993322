using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.Tests.Killstreaks;

/// <summary>A blue owner of a killstreak at (0, 0) with an ally beside it, a red hero at (10, 0) and one far away. One of the others may
/// have a killstreak too.</summary>
internal sealed unsafe class KillstreakArena
{
    public const int Owner = 0;
    public const int Ally = 1;
    public const int Enemy = 2;
    public const int FarEnemy = 3;

    private readonly TestArena _arena = new();

    public KillstreakArena(KillstreakData data, KillstreakData? other = null, int pilot = Enemy)
    {
        Projectile = _arena.Add(new KillstreakAbilityData
        {
            Speed = 20,
            effectRadius = 3,
            levelBasedStatsData = [LevelBasedStatsData.Empty with { Damage = 10 }],
        });
        Data = Add(data);
        MobCamp = _arena.Add(new BasicCamp());
        HealthCamp = _arena.Add(new InanimateCamp());
        Pet = _arena.Add(new PetMobData { Mass = 1 });
        foreach (var team in new[] { Team.Blue, Team.Blue, Team.Red, Team.Red })
            _arena.AddPlayer(team);
        _arena.Config.Players![Owner].KillstreakData = Data;
        if (other != null)
            _arena.Config.Players[pilot].KillstreakData = Add(other);
        _arena.Play();
        FPVector2[] places = [new(0, 0), new(0, 2), new(10, 0), new(40, 40)];
        for (var seat = Owner; seat <= FarEnemy; seat++)
        {
            _arena.HeroOf(seat)->Transform2D.Position = places[seat];
            _arena.HeroOf(seat)->CharacterStatus.Health = 50;
        }

        KillstreakData Add(KillstreakData killstreak)
        {
            killstreak.requirement = 100;
            killstreak.incrementWeights.damageDealtWeight = 3;
            killstreak.cooldownDuration = 1;
            killstreak.m_projectileLink = Projectile;
            return _arena.Add(killstreak);
        }
    }

    public KillstreakData Data { get; }
    public KillstreakAbilityData Projectile { get; }
    public CampData MobCamp { get; }
    public CampData HealthCamp { get; }
    public PetMobData Pet { get; }
    public TestArena Match => _arena;
    public Frame Frame => _arena.Frame;

    public Killstreak* Of(int seat) =>
        ReferenceMapHelper.TryGetPlayerKillstreak(Frame, _arena.HeroOf(seat), out var killstreak) ? killstreak : null;

    public FP HealthOf(int seat) => _arena.HeroOf(seat)->CharacterStatus.Health;

    /// <summary>Lets a hero earn its killstreak by striking another one, who is healed afterwards.</summary>
    public void Charge(int seat, int victim)
    {
        var struck = _arena.HeroOf(victim);
        struck->CharacterData.CharacterDamaged(Frame, struck, _arena.HeroOf(seat)->EntityRef, 49, Projectile, ignoreArmor: true);
        struck->CharacterStatus.Health = 50;
    }

    /// <summary>Presses the killstreak's button for one tick.</summary>
    public void Call(int seat, FPVector2 place, EntityRef target = default)
    {
        _arena.Inputs[seat].killstreakInput = new()
        {
            KillstreakButton = true,
            target = target,
            targetLocations = new(place.To3D(0)),
        };
        _arena.Tick();
        _arena.Inputs[seat].killstreakInput = default;
    }
}
