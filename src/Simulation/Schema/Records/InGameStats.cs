using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A character's level and what it has done in the match.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct InGameStats
{
    public int Level;

    /// <summary>Unspent upgrade points.</summary>
    public FP XP;

    public int Kills;
    public int Deaths;
    public int Assists;
    public int ObjectivesDestroyed;
    public int CampsDefeated;
    public FP DamageDone;
    public FP DamageTaken;
    public FP HealingDone;
    public AssistHelper AssistHelper;
}

/// <summary>The heroes who hurt a character lately.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct AssistHelper
{
    public const int HeroSize = 6;

    public InlineArray6<AssistHelperHero> Hero;
}

/// <summary>One hero who hurt a character, and the match time of its last hit.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct AssistHelperHero
{
    public FP HeroDamageHappenTime;
    public EntityRefContainer Entity;
}
