using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Simulation.Tests.Abilities;

public sealed unsafe class AbilityMovementTests
{
    [Theory]
    // A charge stops with its user's body at the wall; a jump doesn't mind what stands inside the map.
    [InlineData(MovementAbilityType.Charge, Layers.Wall, 5, 1, "4.5")]
    [InlineData(MovementAbilityType.Charge, Layers.OuterWall, 5, 1, "4.5")]
    [InlineData(MovementAbilityType.Charge, Layers.Brush, 5, 1, "10")]
    [InlineData(MovementAbilityType.Jump, Layers.Wall, 5, 1, "10")]
    // A jump crosses an outer wall only where its user can come down behind the wall and is still on the map.
    [InlineData(MovementAbilityType.Jump, Layers.OuterWall, 5, 1, "10")]
    [InlineData(MovementAbilityType.Jump, Layers.OuterWall, 5, 12, "4.5")]
    [InlineData(MovementAbilityType.Jump, Layers.Wall, 5, 1, "19", 12)]
    public void WallsStopAChargeAndTheEdgeOfTheMapAJump(
        MovementAbilityType type, int layer, int wallStart, int wallWidth, string end, int start = 0)
    {
        var wall = new StaticCollider
        {
            Layer = layer,
            Shape = ShapeConfig.Box(wallWidth, 10),
            Position = new(wallStart + FP.One * wallWidth / 2, 0),
        };
        var arena = new AbilityArena(Movement(type), wall, Edge(-20, 0), Edge(20, 0), Edge(0, -20), Edge(0, 20)).Play();
        for (var seat = 1; seat < AbilityArena.Names.Length; seat++)
            arena[seat]->Transform2D.Position = new(0, 3 * seat);
        var user = arena[AbilityArena.User];
        user->Transform2D.Position = new(start, 0);

        Assert.Empty(arena.Use(new(1, 0)));
        Assert.InRange(user->Transform2D.Position.X, FP.Parse(end) - FP.Parse("0.01"), FP.Parse(end) + FP.Parse("0.01"));
        Assert.True(user->DynamicBody.Enabled);
        Assert.False(user->CharacterStatus.BeingMovedByAbility);
    }

    private static StaticCollider Edge(int x, int y) =>
        new() { Layer = Layers.OuterWall, Position = new(x, y), Shape = x == 0 ? ShapeConfig.Box(40, 1) : ShapeConfig.Box(1, 40) };

    [Fact]
    public void AChargeOnTheMoveBeginsWhereItsUserHasGotTo()
    {
        var charge = Movement(MovementAbilityType.Charge);
        charge.AttackSequenceData.RampUpDuration = FP.Half;
        var arena = new AbilityArena(charge).Play();
        var user = arena[AbilityArena.User];
        arena.Press(new(0, 1));
        arena.Match.Inputs[AbilityArena.User].Movement = new(0, 1);
        while (arena.Frame.GetAllAbilities().Next())
        {
            var before = user->Transform2D.Position.Y;
            arena.Match.Tick();
            Assert.True(user->Transform2D.Position.Y >= before, $"thrown back from {before} to {user->Transform2D.Position.Y}");
        }
        Assert.True(user->Transform2D.Position.Y > 12);
    }

    [Fact]
    public void AnAimOfHalfLengthGoesHalfAsFar()
    {
        var arena = new AbilityArena(Movement(MovementAbilityType.Jump)).Play();
        arena.Use(new(0, FP.Half));
        Assert.Equal(new FPVector2(0, 5), arena[AbilityArena.User]->Transform2D.Position);
    }

    [Fact]
    public void ABotEscapesAwayFromItsTarget()
    {
        var arena = new AbilityArena(Movement(MovementAbilityType.Jump)).Play();
        var user = arena[AbilityArena.User];
        (user->AICharacterStatus.IsAI, user->Target) = (true, arena[AbilityArena.Enemy]->EntityRef);
        user->QueuedAbility = new() { AbilityNum = 1, Ref = arena.Ability };
        arena.Match.Tick(60);
        Assert.True(user->Transform2D.Position.X < -5, $"It is at {user->Transform2D.Position}.");
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhoeverLosesTheTargetOrDiesInFlightIsLetGo(bool dies)
    {
        var ability = Movement(MovementAbilityType.Jump);
        ability.Skillshot = false;
        var arena = new AbilityArena(ability).Play();
        arena.Press(default);
        arena.Match.Tick(5);
        var user = arena[AbilityArena.User];
        Assert.True(user->CharacterStatus.BeingMovedByAbility);

        if (dies)
            user->CharacterData.CharacterDeath(arena.Frame, user, EntityRefCharacter.None, null);
        else
        {
            arena.Frame.DestroyCharacter(arena[AbilityArena.Enemy]);
            arena.Frame.EndTick();
        }
        arena.Match.Tick(3);
        Assert.False(arena.Frame.GetAllAbilities().Next());
        Assert.False(user->CharacterStatus.BeingMovedByAbility);
        Assert.Equal(!dies, user->DynamicBody.Enabled);
    }

    private static MovementAbilityData Movement(MovementAbilityType type) => new()
    {
        Skillshot = true,
        MovementAbilityType = type,
        levelBasedStatsData = [LevelBasedStatsData.Empty with { Range = 10 }],
        MovementLevelBasedStatsData = [new() { Speed = 15 }],
    };
}
