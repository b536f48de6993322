using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>One kind of camp: the mobs it holds, how it comes back, and what its capture grants.</summary>
[AssetRef, AssetLink]
public abstract unsafe class CampData : AssetObject
{
    /// <summary>Seconds for which mobs remember who attacked them or what they protect.</summary>
    private const int AttackerMemory = 3;

    /// <summary>Every fourth capture is worth a level.</summary>
    private static readonly FP ExperiencePerCapture = FP.One / 4;

    public string PrefabName = "";

    /// <summary>The first entry is level 1.</summary>
    public CampLevelStats[]? levelStats;

    /// <summary>The stats of a camp without levels. They also name the mobs that a level leaves out.</summary>
    public CampLevelStats defaultStats = CampLevelStats.Empty;

    /// <summary>The kind of mob that the camp holds.</summary>
    public abstract CharacterSubType Type();

    public virtual CampLevelStats GetStatsForLevel(Camp* camp) => GetStatsForLevel(camp->levelData.Level - 1);

    public virtual CampLevelStats GetStatsForLevel(int levelIndex) => LevelTable.At(levelStats, levelIndex, defaultStats);

    public virtual int NumberOfCampMobs(Frame frame, Camp* camp)
    {
        var count = 0;
        foreach (var mob in GetStatsForLevel(camp).mobs)
        {
            if (mob.Instance != null)
                count++;
        }
        return FPMath.Min(count, Capacity);
    }

    /// <summary>Turns the camp's mobs on an attacker.</summary>
    public virtual void SetLastAttacked(Frame frame, Camp* camp, EntityRefCharacter sender)
    {
        for (var i = 0; i < Camp.MobsSize; i++)
        {
            var mob = frame.GetCharacter(camp->Mobs[i]);
            if (mob == null)
                continue;
            mob->AICharacterStatus.LastDamaged = new() { IsNull = sender == EntityRefCharacter.None, Ref = sender };
            mob->AICharacterStatus.LastDamagedCooldown = AttackerMemory;
        }
    }

    /// <summary>Founds a camp. It is dead and empty until <see cref="RespawnCamp"/> fills it.</summary>
    public virtual Camp* CreateCamp(Frame frame, ObjectivePoint spawnTransform, Team team) =>
        Found(frame, spawnTransform.Position, spawnTransform.Rotation, team);

    /// <inheritdoc cref="CreateCamp(Frame, ObjectivePoint, Team)"/>
    public virtual Camp* CreateCamp(Frame frame, CampPoint campPoint) =>
        Found(frame, campPoint.Position, campPoint.Rotation, campPoint.team);

    /// <summary>Revives the mobs, and replaces those for which the camp's level names another kind.</summary>
    public virtual void RespawnCamp(Frame frame, Camp* camp)
    {
        var count = NumberOfCampMobs(frame, camp);
        var alive = 0;
        for (var i = 0; i < count; i++)
        {
            if (GetMobData(frame, camp, i) is { } data && RespawnMob(frame, camp, data, i, count))
                alive++;
        }
        camp->CampStatus.MobsAlive = alive;
        Reopen(frame, camp);
    }

    public virtual CharacterData? GetMobData(Frame frame, Camp* camp, int mobIndex)
    {
        var mobs = GetStatsForLevel(camp).mobs;
        return MobAt(mobIndex < mobs.Length ? mobs : defaultStats.mobs, mobIndex);
    }

    /// <summary>Counts a mob's death; the last one gives the camp to its killer, or to the hero of a killing pet.</summary>
    public virtual void OnCampMobDeath(Frame frame, Camp* camp, Character* killer)
    {
        if (camp->CampStatus.IsDead)
            return;
        camp->CampStatus.MobsAlive--;
        if (camp->CampStatus.MobsAlive > 0)
            return;

        camp->CampStatus.IsDead = true;
        camp->levelData.XP += ExperiencePerCapture;
        while (camp->levelData.XP >= 1)
        {
            camp->levelData.XP -= 1;
            camp->levelData.Level++;
        }
        camp->CampStatus.RespawnTimer = GetStatsForLevel(camp).timeToRespawn;

        var capturer = killer == null ? null : killer->CharacterData.GetOwner(frame, killer);
        if (capturer != null)
            CaptureCamp(frame, camp, capturer);
    }

    public virtual void CaptureCamp(Frame frame, Camp* camp, Character* killer)
    {
        CampBoostDraw.Grant(frame, camp, killer);
        frame.Signals.OnCampCaptured(camp->EntityRef, killer->EntityRef);
        frame.Events.OnCampCaptured(camp->EntityRef, killer->EntityRef);
    }

    /// <summary>How many mobs this kind of camp has room for.</summary>
    protected virtual int Capacity => Camp.MobsSize;

    /// <summary>Sets a new mob's exact place, team or patrol. Before that, it stands at the camp's centre.</summary>
    protected virtual void PlaceMob(Camp* camp, Character* mob, int mobIndex, int count)
    {
    }

    protected virtual void WakeMob(Frame frame, Character* mob) => frame.Signals.OnCreateAI(mob->EntityRef);

    protected static void Reopen(Frame frame, Camp* camp)
    {
        camp->CampStatus.IsDead = false;
        frame.Events.OnCampRespawn(camp->EntityRef);
    }

    protected static CharacterData? MobAt(CharacterDataLink[] mobs, int index) =>
        index >= 0 && index < mobs.Length ? mobs[index].Instance : null;

    private Camp* Found(Frame frame, FPVector2 position, FP rotation, Team team)
    {
        var camp = frame.CreateCamp();
        if (camp == null)
            return null;
        camp->CampData = this;
        camp->Transform2D.Position = position;
        camp->Transform2D.Rotation = rotation;
        camp->Prefab = frame.FindPrefab(PrefabName);
        camp->CampStatus.Team = team;
        camp->CampStatus.IsDead = true;
        camp->levelData.Level = 1;
        for (var i = 0; i < Camp.MobsSize; i++)
            camp->Mobs[i] = EntityRefContainer.Null;
        camp->LastDamaged = EntityRefContainer.Null;
        return camp;
    }

    private bool RespawnMob(Frame frame, Camp* camp, CharacterData data, int mobIndex, int count)
    {
        var mob = frame.GetCharacter(camp->Mobs[mobIndex]);
        if (mob != null && mob->CharacterData == data)
        {
            mob->CharacterStatus.Stats.Level = camp->levelData.Level;
            data.CharacterRespawned(frame, mob);
            return true;
        }

        frame.DestroyCharacter(mob);
        mob = data.CreateCharacter(frame, camp->CampStatus.Team);
        camp->Mobs[mobIndex] = mob == null ? EntityRefContainer.Null : mob->EntityRef;
        if (mob == null)
            return false;
        mob->Transform2D = camp->Transform2D;
        mob->CharacterStatus.Stats.Level = camp->levelData.Level;
        mob->Owner.Ref = camp->EntityRef;
        mob->Target.Ref = camp->EntityRef;
        PlaceMob(camp, mob, mobIndex, count);
        mob->AICharacterStatus.SpawnLocation = mob->Transform2D.Position;
        WakeMob(frame, mob);
        return true;
    }
}
