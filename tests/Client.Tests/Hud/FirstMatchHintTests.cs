using Thornmaw.Client.Tests.Matchmaking;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests.Hud;

public sealed class FirstMatchHintTests : MatchmakingGame
{
    private const string Hints = "first-match-hints";

    [Theory]
    [InlineData(0, false, true)]
    [InlineData(1, false, false)]
    [InlineData(1, true, true)]
    public void OnlyNewcomersAndWhoeverAsksGetHints(int gamesPlayed, bool isForced, bool getsHints)
    {
        Preferences.SetInt(LockstepTutsLoader.ForcePreference, isForced ? 1 : 0);
        PlayWith(gamesPlayed);

        Assert.Equal((getsHints, getsHints), (Scenes.Find(Hints) != null, Shows("You begin with a point")));
    }

    [Fact]
    public void HintsFollowWhatThePlayerDoesAndGoWithTheMatch()
    {
        PlayWith(gamesPlayed: 0);
        Assert.True(Shows("<b>U</b>"));
        Seconds(1);
        // The player switches to another keyboard.
        KeyboardLayout.Set(Key.U, 'g');
        Frames(1);
        Assert.True(Shows("<b>G</b>"));
        Assert.Contains(Objects.FindAll<ControlPrompt>(), static prompt => prompt.label!.Value == "G");
        Tap(GamepadButton.Up);
        Assert.True(Shows("<icon=pad/Up>") && Shows("<b>LB</b>"));
        foreach (var (lowest, first) in new[] { ("Cross", "L1"), ("B", "L") })
        {
            Devices.Gamepads[0].Connect("Another gamepad", [lowest, "", "", ""]);
            Frames(1);
            Assert.True(Shows($"<b>{first}</b>"));
            Assert.Contains(Objects.FindAll<ControlPrompt>(), prompt => prompt.label!.Value == first);
        }
        Tap(GamepadButton.RightShoulder);
        Until(() => Shows("Your two friends"), 1);

        Objects.Find<LocalPlayerDefeatCamp>()!.OnLocalPlayerCaptureCamp.Invoke();
        Frames(2);
        Assert.False(Shows("The camp is yours"), "One hint at a time.");
        Objects.Find<HintQueue>()!.pauseSeconds = Objects.Find<HintQueue>()!.secondsPerLine = 0.2f;
        Until(() => Shows("The camp is yours"), 10);
        Until(() => Server.CountRequests("tutorialSubstepId") == 4, 1);

        Objects.Find<LockstepTutsLoader>()!.Enabled = false;
        Assert.Null(Scenes.Find(Hints));
    }

    private void PlayWith(int gamesPlayed)
    {
        Server.Content.Start.Data["Stats"] = $$$"""{"carnotaurus":{"Played":{{{gamesPlayed}}} }}""";
        Open(isAlone: true);
        PressBattle();
        WaitForTheMatch();
        Assert.True(CharacterView.GetLockstepGameState() == GameState.Intro && Camera.Main!.Name == "Cutscene");
        Until(static () => CharacterView.GetLockstepGameState() == GameState.Running);
        Frames(4);
        Assert.Same(CameraController.instance!.GetCam(), Camera.Main);
    }
}
