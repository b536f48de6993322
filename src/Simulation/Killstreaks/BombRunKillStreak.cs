using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A bomber that crosses the map through the chosen point and drops three bombs around it.</summary>
public sealed unsafe class BombRunKillStreak : KillstreakData
{
    private const int Bombs = 3;

    /// <summary>Seconds after which a bomb that hasn't reached the ground is removed.</summary>
    private const int BombLife = 5;

    /// <summary>How far from the middle of the map the bomber's side lies.</summary>
    private const int ApproachDistance = 90;

    public static readonly FP defaultRange = 50;
    public static readonly FP defaultDuration = 5;

    /// <summary>Length of the stretch that is bombed; 0 stands for the default.</summary>
    public FP maxRange;

    /// <summary>How much faster the bomber is far from its target.</summary>
    public FP cruiseMultiplier = 4;

    /// <summary>Flight height far from the target.</summary>
    public FP spawnHeight = 20;

    /// <summary>Flight height over the target.</summary>
    public FP height = 10;

    public FP GetMaxRange() => maxRange > 0 ? maxRange : defaultRange;

    public FP GetBombRunDuration() => duration > 0 ? duration : defaultDuration;

    public override void ProcessInput(Frame frame, Killstreak* killstreak, Input* input)
    {
        if (!IsCalled(frame, killstreak, input, log: true))
            return;
        var range = GetMaxRange();
        var speed = range / GetBombRunDuration();
        var isBlue = TeamOf(frame, killstreak) == Team.Blue;
        var side = new FPVector3(isBlue ? -ApproachDistance : ApproachDistance, isBlue ? spawnHeight : height, 0);
        var target = input->killstreakInput.targetLocations.locations[0];
        var direction = target - side;
        direction.Y = 0;
        direction = direction == FPVector3.Zero ? FPVector3.Forward : direction.Normalized;
        var halfStretch = direction * (range / 2);
        var approach = direction * (range * 7 / 2);

        Begin(killstreak, lasts: range * 15 / 2 / speed, firstTick: 0, ammo: Bombs);
        var locations = &killstreak->killstreakState.locations.locations;
        (*locations)[0] = target;
        (*locations)[1] = target + approach;
        (*locations)[2] = direction * speed;
        killstreak->Transform3D.Position = target - approach;
        killstreak->Transform3D.Rotation = direction.ToYAngle();
        AnnounceCall(frame, killstreak, new() { targetLocations = new(target - halfStretch, target + halfStretch), locationsCount = 2 });
    }

    public override void OnUpdate(Frame frame, Killstreak* killstreak)
    {
        if (frame.GetCharacter(killstreak->owner) != null)
            UpdateProjectiles(frame, killstreak);
        if (!RunsOrCools(frame, killstreak))
            return;

        var state = &killstreak->killstreakState;
        var position = killstreak->Transform3D.Position;
        var velocity = Steer(frame, killstreak, ref position);
        position += velocity * frame.DeltaTime;
        killstreak->Transform3D.Position = position;

        state->durationTimer -= frame.DeltaTime;
        var toEnd = (state->locations.locations[1] - position).To2D();
        if (state->durationTimer < 0 || toEnd.SqrMagnitude < velocity.SqrMagnitude + 2)
            Expire(frame, killstreak);
    }

    /// <summary>The bomb falls straight down.</summary>
    protected override void UpdateProjectile(Frame frame, Killstreak* killstreak, KillstreakAbilityData data, Ability* bomb)
    {
        var isSpent = RunOut(frame, bomb);
        var ground = bomb->Transform3D.Position.To2D();
        if (data.OnMoveTo3D(frame, bomb, ground.To3D(0)))
            StrikeEnemies(frame, killstreak, data, bomb, ground, withEffects: true);
        else if (!isSpent)
            return;
        data.AbilityDestroyed(frame, bomb);
    }

    /// <summary>Flies at the base speed and drops bombs over the target; flies faster and higher far from it.</summary>
    private FPVector3 Steer(Frame frame, Killstreak* killstreak, ref FPVector3 position)
    {
        var state = &killstreak->killstreakState;
        var velocity = state->locations.locations[2];
        var range = GetMaxRange() * GetMaxRange();
        var distance = FPVector2.DistanceSquared(state->locations.locations[0].To2D(), position.To2D());
        if (distance < range / 4)
        {
            if (state->tickTimer <= 0 && !DropBomb(frame, killstreak))
                SimulationLog.Warning("Failed to Drop Bomb");
            state->tickTimer -= frame.DeltaTime;
            return velocity;
        }
        position.Y = FPMath.SmoothStep(height, spawnHeight, (distance - range) / (10 * range));
        return FPExtensions.SmoothStep(velocity, velocity * cruiseMultiplier, (distance - range) / (3 * range));
    }

    private bool DropBomb(Frame frame, Killstreak* killstreak)
    {
        var state = &killstreak->killstreakState;
        var bomb = state->ammo < 1 ? null : CreateProjectile(frame, killstreak, BombLife);
        if (bomb == null)
            return false;
        bomb->Transform3D = killstreak->Transform3D;
        bomb->AbilityData.AbilityAction(frame, bomb, null);
        state->tickTimer = tickDuration;
        state->ammo--;
        return true;
    }
}
