using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Simulation.Tests.Characters;

public sealed unsafe class MovementTests
{
    private static readonly FP Tick = FP.One / 60;

    private readonly TestArena _arena = new();
    private readonly PetMobData _pet;
    private readonly Frame _frame;
    private readonly Character* _hero;

    public MovementTests()
    {
        _arena.AddPlayer(Team.Blue);
        _arena.AddPlayer(Team.Red);
        _pet = _arena.Add(new PetMobData { Mass = 1, defaultStats = new() { MaxHealth = 10, Speed = 4, ShapeConfig = ShapeConfig.Circle(FP.Half) } });
        _frame = _arena.Play();
        _hero = _arena.HeroOf(0);
        _hero->Transform2D.Position = default;
        _arena.Tick();
    }

    [Fact]
    public void AHeroSpeedsUpRunsAndComesToRest()
    {
        Push(FPVector2.Right * 3);
        Assert.Equal(5 * 10 * Tick, Speed);
        for (var i = 0; i < 10; i++)
            Push(FPVector2.Right);
        Assert.InRange(Speed, FP.Parse("4.999"), 5);
        Assert.Equal(-FP.PiOver2, _hero->Transform2D.Rotation);

        var (running, ticks) = (Speed, 0);
        Push(FPVector2.Zero);
        Assert.InRange(running - Speed, 5 * Tick - FP.FromRaw(9), 5 * Tick + FP.FromRaw(9));
        for (; Speed > 0; ticks++)
            Push(FPVector2.Zero);
        // It loses a twelfth a tick, and stands as soon as less than ten such steps are left.
        Assert.InRange(ticks, 48, 51);
    }

    [Fact]
    public void AKnockBackEndsByItselfAndNothingSteersUntilThen()
    {
        _hero->CharacterStatus.BeingKnockedBack = true;
        _hero->DynamicBody.Velocity = new(0, 20);
        for (var i = 0; i < 30; i++)
            Push(FPVector2.Right);
        Assert.True(_hero->CharacterStatus.BeingKnockedBack);
        Assert.InRange(Speed, 0, FP.Parse("0.02"));
        Push(FPVector2.Right);
        Push(FPVector2.Right);
        Assert.False(_hero->CharacterStatus.BeingKnockedBack);
        Assert.InRange(_hero->Transform2D.Position.Y, FP.Parse("4.7"), FP.Parse("5.2"));
    }

    [Fact]
    public void ALockStopsAtOnceAndDeathSlowly()
    {
        _hero->DynamicBody.Velocity = new(5, 0);
        _hero->AbilityStatus.AbilityLockingMovement = true;
        _hero->AbilityStatus.MovementLockTimer = 1;
        Push(FPVector2.Right);
        Assert.Equal(0, Speed);

        _hero->AbilityStatus.AbilityLockingMovement = false;
        _hero->DynamicBody.Velocity = new(5, 0);
        _hero->CharacterStatus.IsDead = true;
        _hero->CharacterStatus.RespawnTimer = 9;
        Push(FPVector2.Right);
        Assert.InRange(Speed, FP.Parse("4.9"), FP.Parse("4.95"));
    }

    [Fact]
    public void WhoeverWalksAwayStopsFighting()
    {
        _arena.HeroOf(1)->Transform2D.Position = new(8, 0);
        _arena.Tick(15);
        _hero->Target = _arena.HeroOf(1)->EntityRef;
        _hero->IsAutoAttacking = true;
        Push(FPVector2.Zero);
        Assert.True(_hero->IsAutoAttacking);
        Assert.True(_hero->DynamicBody.Velocity.X > 0);
        Push(FPVector2.Up);
        Assert.False(_hero->IsAutoAttacking);
        Assert.True(_hero->Target.IsNull);
    }

    [Theory]
    [InlineData(16, true)]
    [InlineData(15, false)]
    public void APetThatStraysTooFarIsFetched(int distance, bool isFetched)
    {
        var pet = _pet.CreateCharacter(_frame, Team.Blue);
        pet->Owner = _hero->EntityRef;
        pet->Target.IsNull = true;
        pet->Transform2D.Position = new(distance, 0);
        Push(FPVector2.Zero);
        Assert.Equal(isFetched, pet->Transform2D.Position == _hero->Transform2D.Position);
    }

    [Theory]
    [InlineData("0.9", false)]
    [InlineData("9", true)]
    public void MindsWalkToTheirGoalUntilItIsNear(string distance, bool walks)
    {
        _hero->AICharacterStatus.IsAI = true;
        _hero->AITarget = new() { Position = new(0, FP.Parse(distance)) };
        Push(FPVector2.Zero);
        Assert.Equal(walks, _hero->DynamicBody.Velocity.Y > 0);
    }

    private FP Speed => _hero->DynamicBody.Velocity.Magnitude;


    private void Push(FPVector2 stick)
    {
        _arena.Inputs[0] = new() { Movement = stick };
        _arena.Tick();
    }
}
