using Thornmaw.Simulation;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Where the HUD announces the camera flights that open and close a match.</summary>
public sealed partial class CutsceneController
{
    /// <summary>With the own team.</summary>
    public static BrakkaAction<Team> StartIntro { get; } = new();

    /// <summary>With the team that has lost.</summary>
    public static BrakkaAction<Team> StartOutro { get; } = new();
}
