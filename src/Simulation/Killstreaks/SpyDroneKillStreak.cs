using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A drone that circles the chosen point and shows enemies to its owner's team.</summary>
public abstract unsafe class SpyDroneKillStreak : KillstreakData
{
    /// <summary>Height at the start and in the last second.</summary>
    public FP spawnHeight = 20;

    /// <summary>Height while the drone circles.</summary>
    public FP height = 10;

    public sealed override void ProcessInput(Frame frame, Killstreak* killstreak, Input* input)
    {
        if (!IsCalled(frame, killstreak, input))
            return;
        Begin(killstreak, lasts: duration, firstTick: 0, ammo: killstreak->killstreakState.ammo);
        var position = input->killstreakInput.targetLocations.locations[0];
        position.Y = spawnHeight;
        killstreak->Transform3D.Position = position;
        killstreak->killstreakState.locations = new(position, position);
        AnnounceCall(frame, killstreak, Describe(position));
    }

    public sealed override void OnUpdate(Frame frame, Killstreak* killstreak)
    {
        if (frame.GetCharacter(killstreak->owner) == null || !RunsOrCools(frame, killstreak))
            return;
        var transform = &killstreak->Transform3D;
        var centre = killstreak->killstreakState.locations.locations[0];
        var goal = GetGoal(frame, killstreak, centre);
        transform->Rotation = (goal - transform->Position).ToYAngle();
        transform->Position = FPVector3.Lerp(transform->Position, goal, frame.DeltaTime);
        RevealEnemies(frame, killstreak, centre.To2D(), SightRadius);
        CountDown(frame, killstreak);
    }

    protected abstract FP OrbitRadius { get; }

    /// <summary>How far from the centre enemies are seen; null for everywhere.</summary>
    protected abstract FP? SightRadius { get; }

    protected abstract KillstreakSpawnedEventData Describe(FPVector3 position);

    /// <summary>The point that the drone flies to: once around the centre, and back to it in the last second.</summary>
    private FPVector3 GetGoal(Frame frame, Killstreak* killstreak, FPVector3 centre)
    {
        var left = killstreak->killstreakState.durationTimer;
        if (left <= 1)
            return centre.To2D().To3D(spawnHeight);
        var turn = left / duration * (TeamOf(frame, killstreak) == Team.Red ? 360 : -360);
        var offset = FPQuaternion.AngleAxis(turn, FPVector3.Up) * FPVector3.Back * OrbitRadius;
        return (centre + offset).To2D().To3D(height);
    }
}

/// <summary>A large spy drone: its owner's team sees every enemy on the map.</summary>
public sealed class LargeDroneKillStreak : SpyDroneKillStreak
{
    protected override FP OrbitRadius => spawnHeight;

    protected override FP? SightRadius => null;

    protected override KillstreakSpawnedEventData Describe(FPVector3 position) => new() { targetLocations = new(position), locationsCount = 1 };
}

/// <summary>A small spy drone: its owner's team sees the enemies around the chosen point.</summary>
public sealed class SmallDroneKillStreak : SpyDroneKillStreak
{
    protected override FP OrbitRadius => radius;

    protected override FP? SightRadius => radius;

    protected override KillstreakSpawnedEventData Describe(FPVector3 position) =>
        new() { targetLocations = new(position, position), locationsCount = 2 };
}
