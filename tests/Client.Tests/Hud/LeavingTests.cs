using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Thornmaw.UI;
using Xunit;

namespace Thornmaw.Client.Tests.Hud;

/// <summary>The HUD of a match on the real server, and the ways out of it.</summary>
public sealed class LeavingTests : RoomGame
{
    private static BrakkaUIView Hud => Objects.Find<BrakkaUIView>()!;

    [Theory]
    [InlineData(13, false)]
    [InlineData(20, true)]
    [InlineData(40, true)]
    public void AMatchGoesOnByItselfWhenTheServerIsBack(int seconds, bool isCut)
    {
        Play(withFriend: true);
        (Server.IsSilent, Server.IsOutOfReach) = (true, isCut);
        if (isCut)
            ServerConnection.Require().Client.CutLine();
        Hurry(seconds);
        Assert.True(Shows("Connection lost"));

        (Server.IsSilent, Server.IsOutOfReach) = (false, false);
        Until(static () => !Hud.ConnectionFailedCanvas.SceneObject.ActiveSelf);
        Seconds(2);
        var start = PlaceOfSeat(0);
        Walk(Key.W);
        Walk(Key.W);
        Assert.NotEqual(start, PlaceOfSeat(0));
        Assert.True(Relay.InRoom && LockstepGame.Frame!.Number > seconds * 60);
    }

    [Fact]
    public void AMatchThatItsServerHasForgottenLeadsHomeAndSaysSo()
    {
        Play(withFriend: true);
        Server.Stop();
        Seconds(1);
        Server.Start();
        Until(static () => Find("Rejoin screen/Failed") is not null && Find("Next/Battle") is not null);
        Assert.False(LockstepGame.Running);
        Click("Rejoin screen/Failed/Close");
        Seconds(1);
        Assert.Equal((null, ""), (Find("Rejoin screen/Prompt"), StoredRoom.Name));
    }

    [Fact]
    public void AHealthyLineNeverBlinksAndACutOneLeadsToTheOfferToRejoin()
    {
        Play(withFriend: true);
        var loss = Objects.Find<PingNumberDisplay>()!.packetLossImage!;
        for (var frame = 0; frame < 150; frame++)
        {
            Frames(1);
            Assert.Equal(0, loss.Alpha);
        }

        Server.IsSilent = true;
        Hurry(4);
        Assert.Equal((1, false), (loss.Alpha, Hud.ConnectionFailedCanvas.SceneObject.ActiveSelf));
        Hurry(7);
        Assert.True(Shows("Connection lost"));

        Tap(Key.Return);
        Server.IsSilent = false;
        Until(() => Find("Rejoin screen/Prompt") != null);
        Assert.Equal((false, RoomName), (LockstepGame.Running, StoredRoom.Name));
    }

    [Fact]
    public void WhoeverPlaysAloneIsPromisedNoWayBackFromTheMenu()
    {
        Play();
        Server.IsSilent = true;
        Hurry(11);
        Assert.True(Shows("it is over") && !Shows("the way back"));
        Tap(Key.Return);
        Server.IsSilent = false;
        Until(() => Find("Next/Battle") != null);
        Seconds(1);
        Assert.Null(Find("Rejoin screen/Prompt"));
    }

    [Fact]
    public void TheButtonThatConfirmsAPlaceAsksForNoOther()
    {
        Play();
        Charge(LockstepGame.FrameVerified!);
        Charge(LockstepGame.FramePredicted!);
        Seconds(0.5f);
        var (gamepad, map) = (Devices.Gamepads[0], Objects.Find<MiniMapCameraTap>()!);
        gamepad.Connect();
        Tap(GamepadButton.North);
        Assert.True(map.IsMapOpen);
        // The call takes a moment to arrive, in which the killstreak still seems charged.
        gamepad.Press(GamepadButton.North);
        Frames(2);
        gamepad.Release(GamepadButton.North);
        Seconds(0.3f);
        Assert.False(map.IsMapOpen);

        static unsafe void Charge(Frame frame)
        {
            var all = frame.GetAllKillstreaks();
            while (all.Next())
            {
                all.Current->killstreakState.chargeMeter = all.Current->killstreakBehaviour.requirement;
                // The client is told that the meter is full only when the cooldown ends, so that ends in the next tick.
                all.Current->killstreakState.cooldownTimer = FP.FromRaw(1);
            }
        }
    }

    [Fact]
    public void AReportThatTheServerRefusesSaysSoAndStillLeadsHome()
    {
        Play();
        var gold = Account.BalanceOf("GO");
        // The server has seen no end of this match.
        StagedEvents.Raise(static events => events.OnGameEnded(Team.Red));
        Until(() => Popup != null);
        Assert.True(Shows("The chest stays closed") && Shows("has not seen this match to its end"));
        Tap(Key.Return);

        Hurry(9);
        Assert.True(Shows("Victory") && Shows("no rewards"));
        Tap(Key.Return);
        Until(() => Find("Next/Battle") != null);
        Assert.Equal((gold, false), (Account.BalanceOf("GO"), Get<AfterSituationReport>().HaveData));
        Assert.Equal(2, Errors.Count);
        Errors.Clear();
    }

    [Fact]
    public void AReplayShowsTheWatchersToolsUploadsNothingAndGoesHomeByItself()
    {
        Play();
        var folder = Path.Combine(Application.PersistentFolder, "Replays");
        File.WriteAllText(folder, "in the way");
        Hud.SaveReplayButton.OnClick.Invoke();
        Assert.True(Shows("The replay was not saved") && Shows(folder) && Hud.SaveReplayButton.Interactable);
        Tap(Key.Escape);
        File.Delete(folder);
        Hud.SaveReplayButton.OnClick.Invoke();
        Assert.Equal(("In your profile", false), (Hud.SaveReplayButton.Label, Hud.SaveReplayButton.Interactable));
        Leave();
        Await(Get<GamePlayConfig>().LoadMatch(
            GamePlayConfig.GameplayScene, [Relay.LocalPlayer.ActorNumber], new() { GameMode = GameMode.Replay, isAIEnabled = true }, RoomName));
        // Whoever switches the fog off sees both teams, whichever hero the camera follows then.
        Click(Hud.ToggleFogOffButton);
        Click("Tools/Next");
        Assert.Equal(Team.None, ViewHelper.localTeam);
        Click(Hud.ToggleFogOnButton);
        Assert.Equal(Team.Red, ViewHelper.localTeam);
        Click(Hud.TopDownCamButton);
        Assert.Equal(1, Objects.Find<SpectatorFooterUI>()!.UIParentCanvas.Alpha);

        StagedEvents.Raise(static events => events.OnGameEnded(Team.Red));
        Tap(Key.Q);
        Until(static () => Hud.Victory.SceneObject.ActiveSelf);
        Assert.Equal("Red wins", Hud.VictoryWord.Value);
        Assert.False(CameraController.instance!.GetCam().Orthographic, "From above, nobody sees the nexus fall.");
        Until(() => Find("Next/Battle") != null);
        Assert.All(["AddUserMatchHistory", "PostGameUpdatePlayerRank", "ParseEndGameStats"], script => Assert.Equal(0, Server.CountRequests(script)));
    }

    [Fact]
    public void ChallengeProgressPopsUpCountsOnAndKeepsItsDistance()
    {
        Play();
        var widget = Objects.Find<ChallengeProgressWidgetView>()!;
        var (first, second) = (Get<TitleData>().Challenges[0], Get<TitleData>().Challenges[1]);
        var face = CanvasGroup.Around(widget.challengeTitleText.Transform)!;

        Progress(new() { Key = "unknown" }, 1);
        Assert.Equal(0, face.Alpha);
        Progress(first, 1);
        Progress(second, 1);
        Progress(first, 2);
        Assert.Equal((1, first.ChallengeDescription, $"2/{first.KeyMax}"), (face.Alpha, widget.challengeTitleText.Value, widget.challengeProgressText.Value));
        Hurry(4);
        Progress(first, 3);
        Assert.Equal(0, face.Alpha);
        Hurry(6);
        Progress(second, 2);
        Assert.Equal((1, second.ChallengeDescription), (face.Alpha, widget.challengeTitleText.Value));

        static void Progress(Challenge challenge, int amount)
        {
            Account.OnChallengeProgressChanged.Invoke(
                new() { Key = challenge.Key, Type = challenge.Type, Week = challenge.Week, Season = challenge.Season, Amount = amount });
            Seconds(0.3f);
        }
    }

    private void Play(bool withFriend = false)
    {
        GoOnline();
        Enter(Relay, "Ann", RelayTeam.Red);
        if (withFriend)
            ReportLoaded(AddMember("Ben", RelayTeam.Blue));
        Starter.StartGame("7", true, false);
        Until(() => IsInMatch);
        Hurry(5.2f);
        Until(() => State == GameState.Running);
    }
}
