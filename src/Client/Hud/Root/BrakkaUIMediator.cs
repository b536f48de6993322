using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>What the interface of the match shows.</summary>
public enum UIState
{
    InGame = 0,
    Dead = 1,
    Replay = 2,
    Over = 3,
}

/// <summary>The root of the match's interface. Others reach it through its static events without knowing it.</summary>
public sealed partial class BrakkaUIMediator
{
    public static BrakkaAction<UIState> SetUIState { get; } = new();

    /// <summary>Whether the own team won, and who did.</summary>
    public static BrakkaAction<bool, Team> SetWinner { get; } = new();

    public static BrakkaAction PlayerKickLeave { get; } = new();
    public static BrakkaAction PlayerRejoinOver { get; } = new();
    public static BrakkaAction ConnectionLost { get; } = new();
    public static BrakkaAction ForceTopDownOff { get; } = new();
    public static BrakkaAction CampaignFinished { get; } = new();
    public static BrakkaAction ForceLeaveGame { get; } = new();
    public static BrakkaAction<bool> ToggleLockstepStatsUI { get; } = new();

    /// <summary>An event's name and what belongs to it, for those who look after the game.</summary>
    public static BrakkaAction<string, Dictionary<string, object?>> WritePlayerEvent { get; } = new();

    /// <summary>The menu won't offer to rejoin this match.</summary>
    internal static void ForgetRoom() => Preferences.SetString("LastJoinedRoomID", "");

    /// <summary>Puts up a notice that waits for its button.</summary>
    internal static void ShowNotice(CanvasGroup notice)
    {
        notice.SceneObject.SetActive(true);
        VirtualCursor.AllowInScene = true;
    }
}
