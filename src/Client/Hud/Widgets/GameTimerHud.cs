using Thornmaw.Engine;
using Thornmaw.Simulation;
using ZindleTools.UI;

namespace Thornmaw.Client;

/// <summary>The match's clock. It counts down where time decides the match, and up where the nexus does.</summary>
public sealed unsafe class GameTimerHudNumberDisplay : Behaviour
{
    public TimerToTextRenderer timerRenderer = null!;

    private int timeLastFrame;

    /// <summary>Whole seconds as players read them.</summary>
    internal static int ShownSeconds(Frame frame)
    {
        ref readonly var game = ref frame.Global->GameController;
        var passed = (int)game.GameTimer;
        return game.GameType == GameType.Deathmatch && frame.RuntimeConfig.GameConfigData.Instance is { } rules
            ? Math.Max((int)rules.GameDuration - passed, 0)
            : passed;
    }

    protected override void OnFrame()
    {
        if (LockstepGame.Frame is not { } frame)
            return;
        var seconds = ShownSeconds(frame);
        if (seconds == timeLastFrame)
            return;
        timeLastFrame = seconds;
        timerRenderer.SetTimer(seconds, countDown: false);
    }
}

/// <summary>The clock as a plain text, which ends with the name of the winner.</summary>
public sealed class GameTimerHud : Behaviour
{
    public Text timerText = null!;

    private bool gameOver;
    private int _shown = -1;

    protected override void OnFirstFrame()
    {
        timerText.Value = "";
        this.Listen<EventOnGameEnded>(GameEnded, Until.Destroyed);
    }

    protected override void OnFrame()
    {
        if (gameOver || LockstepGame.Frame is not { } frame || GameTimerHudNumberDisplay.ShownSeconds(frame) is var seconds && seconds == _shown)
            return;
        _shown = seconds;
        timerText.Value = $"{seconds / 60:00}:{seconds % 60:00}";
    }

    private void GameEnded(EventOnGameEnded ended)
    {
        timerText.Value = $"GAME OVER, {ended.WinningTeam} Team Wins";
        gameOver = true;
    }
}
