using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.Tests.Camps;

/// <summary>A match of one blue and one red hero around a single camp at the centre.</summary>
internal sealed unsafe class CampArena
{
    private readonly TestArena _arena = new();

    public CampArena(CampData data, params CampBoostData[] boosts)
    {
        _arena.Tier.Characters = [new() { isEnabled = true, type = CharacterSubType.CampMob }];
        Data = _arena.Add(data);
        MobData = data is InanimateCamp
            ? _arena.Add(new HealthPotData { defaultStats = MobStats })
            : _arena.Add(new CampMobData { Mass = 1, defaultStats = MobStats });
        data.defaultStats = new() { canRespawn = true, timeToRespawn = 2, mobs = [MobData], onCapturedBoosts = boosts };
        _arena.Layout.CampPoints = [new() { CampData = data, Position = new(0, 0) }];
        _arena.AddPlayer(Team.Blue);
        _arena.AddPlayer(Team.Red);
    }

    public CampData Data { get; }
    public CharacterData MobData { get; }
    public TestArena Match => _arena;
    public Frame Frame => _arena.Frame;

    public static CharacterLevelStats MobStats => new() { MaxHealth = 20, ShapeConfig = ShapeConfig.Circle(FP.Half) };

    public Camp* Camp
    {
        get
        {
            var camps = Frame.GetAllCamps();
            camps.Next();
            return camps.Current;
        }
    }

    public Character* Mob(int index) => Frame.GetCharacter(Camp->Mobs[index]);

    /// <summary>Kills all mobs, the way that a hero's ability would.</summary>
    public void Capture(Character* killer)
    {
        Frame.ReleaseEvents();
        for (var i = 0; i < Simulation.Camp.MobsSize; i++)
        {
            var mob = Mob(i);
            if (mob != null)
                mob->CharacterData.CharacterDeath(Frame, mob, killer->EntityRef, null);
        }
    }
}
