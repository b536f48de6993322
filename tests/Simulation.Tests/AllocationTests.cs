using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Simulation.Tests;

public sealed unsafe class AllocationTests
{
    [Fact]
    public void ATickInWhichEverythingHappensAllocatesNothing()
    {
        var arena = new TestArena();
        var effects = new StatusEffect[] { new() { Type = PassiveType.DOT, Value = 3, Duration = 1 },
            new() { Type = PassiveType.SpeedMultiplier, Value = FP.Half, Duration = 1 } };
        var stats = LevelBasedStatsData.Empty with
        {
            Cooldown = FP.Half,
            Damage = 5,
            Range = 15,
            ImpactForce = 10,
            ShapeConfig = ShapeConfig.Circle(1),
            OnHitEffects = effects
        };
        var shot = arena.Add(new ProjectileAbilityData
        {
            Skillshot = true,
            levelBasedStatsData = [stats],
            ProjectileLevelBasedStatsData = [new() { Speed = 15 }]
        });
        var area = arena.Add(new AOEAbilityData { Skillshot = true, levelBasedStatsData = [stats], AOELevelBasedStatsData = [new() { DamageDuration = 1 }] });
        var charge = arena.Add(new MovementAbilityData { levelBasedStatsData = [stats], MovementLevelBasedStatsData = [new() { Speed = 15 }] });
        arena.Hero.BasicAbility = charge;
        arena.Hero.SpecialAbilities = [shot, area];

        var projectile = arena.Add(new KillstreakAbilityData { Speed = 20, effectRadius = 5, levelBasedStatsData = [stats] });
        KillstreakData[] killstreaks =
        [
            new HunterKillStreak(), new CarePackageKillStreak(), new SmallDroneKillStreak(), new AAKillStreak(),
            new BombRunKillStreak(), new SatCannonKillStreak(), new MortarKillStreak(),
        ];
        for (var seat = 0; seat < killstreaks.Length; seat++)
        {
            var killstreak = killstreaks[seat];
            (killstreak.duration, killstreak.tickDuration, killstreak.radius) = (2, FP.Half, 10);
            killstreak.killstreakTags = ["AATargetable"];
            killstreak.m_projectileLink = projectile;
            arena.AddPlayer(seat % 2 == 0 ? Team.Blue : Team.Red).KillstreakData = arena.Add(killstreak);
        }

        var mob = arena.Add(new CampMobData { Mass = 1, defaultStats = arena.Hero.defaultStats with { MaxHealth = 10 }, BasicAbility = charge });
        var pet = arena.Add(new PetMobData { Mass = 1, defaultStats = arena.Hero.defaultStats, BasicAbility = charge });
        arena.Tier.Characters = [new() { isEnabled = true, type = CharacterSubType.CampMob }];
        var camp = arena.Add(new BasicCamp
        {
            defaultStats = new()
            {
                canRespawn = true,
                timeToRespawn = 1,
                mobs = [mob, mob],
                onCapturedBoosts = [new() { boostType = CampBoostType.SpawnPetBoost, boostReference = pet, randomWeighting = 1 }],
            },
        });
        arena.Layout.CampPoints = [new() { CampData = camp }];
        arena.Play();

        // The same fight twice: the first time the pools grow to their size.
        var start = arena.CreateFrame();
        start.CopyFrom(arena.Frame);
        Fight(3000);
        arena.Frame.CopyFrom(start);
        var before = GC.GetAllocatedBytesForCurrentThread();
        Fight(3000);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        var (deaths, kills, camps) = (0, 0, 0);
        for (var seat = 0; seat < killstreaks.Length; seat++)
        {
            var fought = arena.HeroOf(seat)->CharacterStatus.Stats;
            (deaths, kills, camps) = (deaths + fought.Deaths, kills + fought.Kills, camps + fought.CampsDefeated);
        }
        Assert.True(deaths > 0 && kills > 0 && camps > 0, $"{deaths} deaths, {kills} kills, {camps} camps");

        void Fight(int ticks)
        {
            for (var tick = 0; tick < ticks; tick++)
            {
                for (var seat = 0; seat < killstreaks.Length; seat++)
                {
                    var hero = arena.HeroOf(seat);
                    var toCentre = -hero->Transform2D.Position;
                    hero->AbilityStatus.SpecialAbilityLocked = default;
                    arena.Inputs[seat] = new()
                    {
                        Ability0 = tick % 40 == 0,
                        Ability1 = tick % 40 == 10,
                        Ability2 = tick % 40 == 20,
                        AbilityAim = toCentre.Normalized,
                        Movement = tick % 40 > 25 ? toCentre.Normalized : default,
                        killstreakInput = new() { KillstreakButton = true, target = arena.HeroOf((seat + 1) % 6)->EntityRef },
                    };
                }
                arena.Tick();
            }
        }
    }
}
