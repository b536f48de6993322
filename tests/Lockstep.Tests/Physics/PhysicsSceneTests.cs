using Xunit;
using static Thornmaw.Lockstep.Tests.Physics.PhysicsWorld;

namespace Thornmaw.Lockstep.Tests.Physics;

public sealed unsafe class PhysicsSceneTests
{
    private const int All = -1;

    [Fact]
    public void CastsMeetWhatLiesBetweenNearestFirst()
    {
        using var world = new PhysicsWorld(Block(6, 0, 1, 4), Block(2, 0, 2, 2, layer: Brush));
        var far = world.AddHero(9, 0, 1);
        var near = world.AddHero(4, 0, 1);
        var disabled = world.AddHero(5, 0, 1);
        world.Body(disabled)->Enabled = false;

        Assert.Equal("[2,0]@1 2@3 [6,0]@5.5 1@8", Cast(world, 0, 12, All));
        Assert.Equal("[6,0]@5.5", Cast(world, 0, 12, 1 << Wall));
        Assert.Equal("2@3 1@8", Cast(world, 0, 12, All, QueryOptions.SkipStatics));
        Assert.Equal("[2,0]@1 [6,0]@5.5", Cast(world, 0, 12, All, QueryOptions.SkipDynamics));
        // From inside the brush, and from inside a hero: neither hides what lies beyond.
        Assert.Equal("2@3", Cast(world, 2, 4, All));
        Assert.Equal("[6,0]@5.5", Cast(world, 4, 7, All));
        Assert.Equal("", Cast(world, 4, 4, All));
        Assert.Equal((2, 1), (near, far));
    }

    /// <summary>Walks each cast in small steps instead, so that a fault in the geometry or in the grid shows.</summary>
    [Fact]
    public void CastsAndOverlapsAgreeWithAPatientSearch()
    {
        var random = new Random(1);
        var walls = new StaticCollider[60];
        for (var i = 0; i < walls.Length; i++)
        {
            walls[i] = Block(Draw(30), Draw(30), Draw(3) + 4, Draw(3) + 4, Draw(3));
            walls[i].Name = $"{i}";
            if (i % 3 == 0)
                walls[i].Shape = ShapeConfig.Circle(Draw(1) + FP.Parse("1.5"));
        }
        using var world = new PhysicsWorld(walls);
        for (var i = 0; i < 100; i++)
        {
            var (start, end) = (new FPVector2(Draw(35), Draw(35)), new FPVector2(Draw(35), Draw(35)));
            var around = Around(start);
            var met = new List<StaticCollider>();
            using (var hits = world.Scene.Linecast(start, end, All))
            {
                foreach (var hit in hits)
                    met.Add(hit.Collider!);
                foreach (var wall in walls)
                {
                    if (met.Contains(wall) || around.Contains(wall))
                        continue;
                    for (var j = 0; j <= 100; j++)
                        Assert.False(Contains(wall, FPVector2.Lerp(start, end, (FP)j / 100)), $"{start} to {end} missed {wall.Name}");
                }
                // Just behind its reported point, a shape is really there.
                foreach (var hit in hits)
                {
                    var inside = hit.Point + (end - start).Normalized * FP.Parse("0.01");
                    Assert.True(Contains(hit.Collider!, inside) || (hit.Point - end).Magnitude < 1 || Grazes(hit.Collider!, hit.Point));
                }
            }
        }

        List<StaticCollider> Around(FPVector2 point) => [.. walls.Where(wall => Contains(wall, point))];

        bool Contains(StaticCollider wall, FPVector2 point)
        {
            using var hits = world.Scene.OverlapCircle(point, FP.FromRaw(64), All);
            foreach (var hit in hits)
            {
                if (hit.Collider == wall)
                    return true;
            }
            return false;
        }

        bool Grazes(StaticCollider wall, FPVector2 point)
        {
            using var hits = world.Scene.OverlapCircle(point, FP.Parse("0.02"), All);
            foreach (var hit in hits)
            {
                if (hit.Collider == wall)
                    return true;
            }
            return false;
        }

        FP Draw(int size) => FP.FromDouble((random.NextDouble() * 2 - 1) * size);
    }

    [Fact]
    public void OverlapsAnswerForCirclesBoxesAndPolygonsAtAnyAngle()
    {
        var eighth = FP.Pi / 4;
        using var world = new PhysicsWorld(Block(0, 0, 2, 2, eighth));
        // The turned box reaches 1.41 along the axes, but not where its corners would be unturned.
        Assert.Equal("[0,0]", Overlap(new(FP.Parse("1.4"), 0), FP.Parse("0.05")));
        Assert.Equal("", Overlap(new(1, 1), FP.Parse("0.2")));

        var hero = world.AddHero(5, 0, FP.Half);
        world.AddHero(5, 1, FP.Half);
        using var hits = world.Scene.OverlapShape(new(5, 0), eighth, ShapeConfig.Box(4, 1), All, QueryOptions.SkipStatics);
        Assert.Equal((2, hero), (hits.Count, hits[0].Entity));

        string Overlap(FPVector2 centre, FP radius)
        {
            using var found = world.Scene.OverlapCircle(centre, radius, All);
            return Describe(found, withPoint: false);
        }
    }

    [Fact]
    public void AContactIsReportedOnceUntilItEndsOrABodyWasSwitchedOff()
    {
        using var world = new PhysicsWorld();
        var gate = world.AddHero(0, 0, 1, dynamic: false);
        var shot = world.AddShot(5, 0, 1);
        world.Step();
        Assert.Equal("", world.Take());
        world.At(shot)->Position = new(1, 0);
        world.Step(3);
        Assert.Equal("1-2", world.Take());
        world.At(shot)->Position = new(5, 0);
        world.Step();
        world.At(shot)->Position = new(1, 0);
        world.Step(2);
        Assert.Equal("1-2", world.Take());
        world.Body(gate)->Enabled = false;
        world.Body(gate)->Enabled = true;
        world.Step(2);
        Assert.Equal("1-2", world.Take());
        world.Body(gate)->Enabled = true;
        world.Step();
        Assert.Equal("", world.Take());
    }

    [Fact]
    public void ContactsComeSlotBySlotAndEndWithABodyThatAHandlerSwitchesOff()
    {
        using var world = new PhysicsWorld(Block(0, 0, 2, 2));
        world.AddHero(2, 0, 1);
        var shot = world.AddShot(1, 0, 2);
        world.AddHero(1, FP.Parse("-2.5"), 1);
        world.AddShot(1, 0, 2);
        world.Step();
        Assert.Equal("1-2 1-4 2-3 2-[0,0] 3-4 4-[0,0]", world.Take());

        world.Body(shot)->Enabled = false;
        world.Step();
        world.Body(shot)->Enabled = true;
        world.OnContact = (_, _) => world.Body(shot)->Enabled = false;
        world.Step();
        Assert.Equal("1-2", world.Take());
    }

    [Fact]
    public void HeroesSlideAlongWallsAndNeverPassThemHoweverFast()
    {
        using var world = new PhysicsWorld(Block(5, 0, 1, 40));
        var hero = world.AddHero(0, 0, FP.Half);
        world.Body(hero)->Velocity = new(6, 6);
        world.Step(60);
        Assert.InRange(world.At(hero)->Position.X, FP.Parse("3.99"), 4);
        Assert.InRange(world.At(hero)->Position.Y, FP.Parse("5.9"), 6);
        Assert.InRange(world.Body(hero)->Velocity.X, FP.Parse("-0.01"), FP.Parse("0.01"));

        world.At(hero)->Position = default;
        world.Body(hero)->Velocity = new(900, 0);
        world.Step();
        Assert.InRange(world.At(hero)->Position.X, FP.Parse("3.9"), 4);
    }

    [Fact]
    public void CrowdsComeApartTheLighterOnesFartherAndNothingMovesAKinematicBody()
    {
        using var world = new PhysicsWorld();
        var heavy = world.AddHero(0, 0, 1);
        var light = world.AddHero(1, 0, 1);
        world.Body(heavy)->InverseMass = (FP)1 / 3;
        world.Step();
        Assert.InRange(world.At(heavy)->Position.X, FP.Parse("-0.26"), FP.Parse("-0.24"));
        Assert.InRange(world.At(light)->Position.X, FP.Parse("1.74"), FP.Parse("1.76"));

        var tower = world.AddHero(10, 0, 1, dynamic: false);
        var walker = world.AddHero(8, 0, 1);
        world.Body(tower)->Velocity = new(1, 0);
        world.Body(walker)->Velocity = new(5, 0);
        world.Step(30);
        Assert.Equal(10, world.At(tower)->Position.X);
        Assert.InRange(world.At(walker)->Position.X, FP.Parse("7.99"), 8);

        for (var i = 0; i < 40; i++)
            world.AddHero(FP.FromRaw(i), FP.FromRaw(-i * i) + 20, FP.Half);
        world.Step(120);
        for (var a = 5; a < 45; a++)
        {
            for (var b = a + 1; b < 45; b++)
                Assert.True(FPVector2.Distance(world.At(a)->Position, world.At(b)->Position) > FP.Parse("0.9"));
        }
    }

    private static string Cast(PhysicsWorld world, FP from, FP to, int mask, QueryOptions options = QueryOptions.None)
    {
        using var hits = world.Scene.Linecast(new(from, 0), new(to, 0), mask, options);
        return Describe(hits, withPoint: true);
    }

    private static string Describe(HitList<int> hits, bool withPoint)
    {
        var parts = new List<string>();
        foreach (var hit in hits)
            parts.Add((hit.Collider is { } wall ? $"[{wall.Name}]" : $"{hit.Entity}") + (withPoint ? $"@{hit.Point.X}" : ""));
        return string.Join(" ", parts);
    }
}
