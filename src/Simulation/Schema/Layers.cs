using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>The physics layers of the match, and which of them stand in each other's way.</summary>
public static class Layers
{
    public const int BlueHero = 1;
    public const int RedHero = 2;
    public const int BlueMob = 3;
    public const int RedMob = 4;
    public const int Mob = 5;
    public const int Ability = 6;
    public const int Objective = 7;
    public const int BlueGate = 8;
    public const int RedGate = 9;
    public const int Wall = 10;
    public const int OuterWall = 11;
    public const int Brush = 12;

    public const int All = -1;

    /// <summary>The layer of a creature that fights for a team, or for nobody.</summary>
    public static int MobLayer(Team team) => team switch
    {
        Team.Blue => BlueMob,
        Team.Red => RedMob,
        _ => Mob,
    };

    public static int HeroLayer(Team team) => team switch
    {
        Team.Blue => BlueHero,
        Team.Red => RedHero,
        _ => Mob,
    };

    public static int Mask(params ReadOnlySpan<int> layers)
    {
        var mask = 0;
        foreach (var layer in layers)
            mask |= 1 << layer;
        return mask;
    }

    /// <summary>A gate lets its own team through; brush stops nobody.</summary>
    internal static PhysicsSettings CreateSettings()
    {
        var settings = PhysicsSettings.Default;
        Meet([BlueHero, BlueMob], [RedGate]);
        Meet([RedHero, RedMob], [BlueGate]);
        Meet([Mob], [BlueGate, RedGate]);
        Meet([BlueHero, RedHero, BlueMob, RedMob, Mob], [BlueHero, RedHero, BlueMob, RedMob, Mob, Objective, Wall, OuterWall]);
        Meet([Ability], [BlueHero, RedHero, BlueMob, RedMob, Mob, Objective, BlueGate, RedGate, Wall, OuterWall]);
        return settings;

        void Meet(ReadOnlySpan<int> some, ReadOnlySpan<int> others)
        {
            foreach (var a in some)
                foreach (var b in others)
                    settings.SetMeeting(a, b, true);
        }
    }
}
