using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>An anti-air battery on its owner's side, which shoots down one enemy vehicle.</summary>
public sealed unsafe class AAKillStreak : KillstreakData
{
    /// <summary>Seconds after which a missile that hits nothing is removed.</summary>
    private const int MissileLife = 5;

    /// <summary>Enemy killstreaks with this tag are shot at.</summary>
    public string targetTag = "AATargetable";

    /// <summary>How fast the battery turns while it looks for a target.</summary>
    public FP idleRotationSpeed = 40;
    public FPVector3[] blueAAMissileSpawnPoints = [new(-86, 7, 0), new(-86, 8, 9), new(-86, 8, -9)];
    public FPVector3[] redAAMissileSpawnPoints = [new(86, 7, 0), new(86, 8, 9), new(86, 8, -9)];

    /// <summary>Builds the battery at its owner's spawn point for it, facing away from the owner.</summary>
    public override void Initialize(Frame frame, Killstreak* killstreak)
    {
        base.Initialize(frame, killstreak);
        var owner = frame.GetCharacter(killstreak->owner);
        if (owner == null)
            return;
        var locations = &killstreak->killstreakState.locations.locations;
        (*locations)[0] = GetSpawnpoint(frame, owner);
        (*locations)[1] = owner->Transform2D.Position.To3D(0);
        TakePlace(killstreak);
    }

    public override void ProcessInput(Frame frame, Killstreak* killstreak, Input* input)
    {
        if (!IsCalled(frame, killstreak, input))
            return;
        Begin(killstreak, lasts: duration, firstTick: 1, ammo: 1);
        killstreak->killstreakState.target = EntityRef.None;
        TakePlace(killstreak);
        AnnounceCall(frame, killstreak, default);
    }

    public override void OnUpdate(Frame frame, Killstreak* killstreak)
    {
        UpdateProjectiles(frame, killstreak);
        if (!RunsOrCools(frame, killstreak))
            return;
        var state = &killstreak->killstreakState;
        var transform = &killstreak->Transform3D;
        state->tickTimer = FPExtensions.MoveTowards(state->tickTimer, 0, frame.DeltaTime);
        var victim = GetTargetKillstreak(frame, killstreak);
        if (victim == null)
            transform->Rotation += idleRotationSpeed * frame.DeltaTime;
        else
        {
            transform->Rotation = (victim->Transform3D.Position - transform->Position).ToYAngle();
            if (state->tickTimer <= 0)
            {
                FireMissile(frame, killstreak, victim);
                state->durationTimer = 0;
            }
        }
        CountDown(frame, killstreak);
    }

    protected override void UpdateProjectile(Frame frame, Killstreak* killstreak, KillstreakAbilityData data, Ability* missile)
    {
        var isSpent = RunOut(frame, missile);
        var victim = frame.GetKillstreak((EntityRefKillstreak)missile->Target.Ref);
        if (data.OnMoveTo3D(frame, missile, victim->Transform3D.Position))
        {
            data.AbilityHit(frame, missile->EntityRef, victim->EntityRef);
            victim->killstreakBehaviour.Destroy(frame, victim);
        }
        else if (!isSpent && victim->killstreakState.active)
            return;
        data.AbilityDestroyed(frame, missile);
    }

    private static void TakePlace(Killstreak* killstreak)
    {
        var locations = killstreak->killstreakState.locations.locations;
        killstreak->Transform3D.Position = locations[0];
        killstreak->Transform3D.Rotation = (locations[0] - locations[1]).ToYAngle();
    }

    /// <summary>Each hero of a team has a place of its own, in the order of the heroes; those beyond the last place share it.</summary>
    private FPVector3 GetSpawnpoint(Frame frame, Character* owner)
    {
        var team = owner->CharacterStatus.Team;
        var points = team == Team.Red ? redAAMissileSpawnPoints : blueAAMissileSpawnPoints;
        if (points is not { Length: > 0 })
        {
            SimulationLog.Warning("AA Spawn Points is empty");
            return FPVector3.Zero;
        }

        SimulationLog.Info("get all characters");
        var index = 0;
        var characters = frame.GetAllCharacters();
        while (characters.Next())
        {
            SimulationLog.Info("iterate character");
            if (characters.Current == owner)
                break;
            if (characters.Current->CharacterData.Type() != CharacterType.Hero || characters.Current->CharacterStatus.Team != team)
                continue;
            index++;
            SimulationLog.Info($"increment teamIndex {index}");
        }
        return points[FPMath.Min(index, points.Length - 1)];
    }

    private Killstreak* GetTargetKillstreak(Frame frame, Killstreak* killstreak)
    {
        var team = TeamOf(frame, killstreak);
        var all = frame.GetAllKillstreaks();
        while (all.Next())
        {
            var other = all.Current;
            if (other->killstreakState.active && TeamOf(frame, other) != team && other->killstreakBehaviour.ContainsTag(targetTag))
                return other;
        }
        return null;
    }

    private void FireMissile(Frame frame, Killstreak* killstreak, Killstreak* victim)
    {
        var missile = CreateProjectile(frame, killstreak, MissileLife);
        if (missile == null)
            return;
        missile->Target = victim->EntityRef;
        missile->Transform3D = killstreak->Transform3D;
        missile->AbilityData.AbilityAction(frame, missile, null);
        killstreak->killstreakState.ammo--;
    }
}
