using System.Runtime.InteropServices;
using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Simulation.Tests;

public sealed unsafe class HostileInputTests
{
    [Fact]
    public void WhateverAPlayerSendsBreaksNoSystemAndMovesNobodyOffTheMap()
    {
        var arena = new TestArena();
        arena.Map.StaticColliders = [Edge(0, 52), Edge(0, -52), Edge(52, 0), Edge(-52, 0)];
        var stats = LevelBasedStatsData.Empty with { Cooldown = FP.One / 10, Damage = 1, Range = 10, ShapeConfig = ShapeConfig.Circle(1) };
        var jump = arena.Add(new MovementAbilityData
        {
            Skillshot = true,
            MovementAbilityType = MovementAbilityType.Jump,
            levelBasedStatsData = [stats],
            MovementLevelBasedStatsData = [new() { Speed = 20 }],
        });
        var shot = arena.Add(new ProjectileAbilityData
        {
            Skillshot = true,
            levelBasedStatsData = [stats],
            ProjectileLevelBasedStatsData = [new() { Speed = 20 }]
        });
        arena.Hero.BasicAbility = arena.Add(new MeleeAbilityData { levelBasedStatsData = [stats] });
        arena.Hero.SpecialAbilities = [jump, shot];
        var projectile = arena.Add(new KillstreakAbilityData { Speed = 20, effectRadius = 5, levelBasedStatsData = [stats] });
        KillstreakData[] killstreaks = [new HunterKillStreak(), new SmallDroneKillStreak(),
            new BombRunKillStreak(), new SatCannonKillStreak(), new MortarKillStreak()];
        foreach (var killstreak in killstreaks)
        {
            (killstreak.duration, killstreak.tickDuration, killstreak.radius) = (2, FP.Half, 10);
            killstreak.m_projectileLink = projectile;
            arena.AddPlayer(arena.Config.MaxPlayers % 2 == 0 ? Team.Blue : Team.Red).KillstreakData = arena.Add(killstreak);
        }
        arena.Play();

        var noise = new Random(1);
        for (var tick = 0; tick < 5_000; tick++)
        {
            noise.NextBytes(MemoryMarshal.AsBytes(arena.Inputs.AsSpan()));
            for (var seat = 0; seat < arena.Inputs.Length; seat++)
            {
                // Pure noise seldom presses anything, and holds only huge numbers.
                ref var input = ref arena.Inputs[seat];
                input.killstreakInput.KillstreakButton = noise.Next(2) == 0;
                (input.Ability0, input.Ability1, input.Ability2) = (noise.Next(3) == 0, noise.Next(3) == 0, noise.Next(3) == 0);
                if (noise.Next(2) == 0)
                    input.AbilityAim = new(FP.FromRaw(noise.Next(-9, 9)), FP.FromRaw(noise.Next(-99999, 99999)));
                if (noise.Next(2) == 0)
                    input.killstreakInput.target = arena.Frame.Global->GameController.AllPlayers[noise.Next(5)].Ref;
            }
            arena.Tick();
            for (var seat = 0; seat < killstreaks.Length; seat++)
            {
                var place = arena.HeroOf(seat)->Transform2D.Position;
                Assert.True(FPMath.Abs(place.X) < 50 && FPMath.Abs(place.Y) < 50, $"In tick {tick} seat {seat} stood at {place}.");
            }
        }
    }

    private static StaticCollider Edge(int x, int y) =>
        new() { Layer = Layers.OuterWall, Position = new(x, y), Shape = x == 0 ? ShapeConfig.Box(108, 4) : ShapeConfig.Box(4, 108) };
}
