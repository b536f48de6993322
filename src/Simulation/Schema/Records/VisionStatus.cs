using System.Runtime.InteropServices;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Which teams see a character, and what it senses itself.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct VisionStatus
{
    public bool VisibleToNoneTeam;
    public bool VisibleToBlueTeam;
    public bool VisibleToRedTeam;
    public bool InBrush;

    /// <summary>While above 0, brush doesn't hide the character.</summary>
    public FP RevealTimer;

    /// <summary>An enemy hero is close, seen or not.</summary>
    public bool NearSenseTingling;

    /// <summary>Seconds for which a dead character still sees.</summary>
    public FP VisionAfterDeathTimer;

    public void ShowTo(Team team)
    {
        switch (team)
        {
            case Team.None:
                VisibleToNoneTeam = true;
                break;
            case Team.Blue:
                VisibleToBlueTeam = true;
                break;
            case Team.Red:
                VisibleToRedTeam = true;
                break;
        }
    }
}
