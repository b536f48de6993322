using System.Numerics;
using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests.Hud;

public sealed unsafe class KillstreakTests : PlayedMatch
{
    [Theory]
    [InlineData("keys and mouse")]
    [InlineData("gamepad")]
    [InlineData("fingers")]
    public void AKillstreakIsCalledOnAPointOfTheMapWith(string kind)
    {
        Open("pyro", "satellite-cannon");
        var hands = Hands.Of(kind);
        hands.PressKillstreak();
        Assert.False(Map.IsMapOpen, "It isn't charged yet.");
        var killstreak = Charge();
        hands.PressKillstreak();
        Assert.True(Map.IsMapOpen);
        Seconds(0.5f);
        Assert.False(killstreak->killstreakState.active);

        hands.ChooseOnMap();
        Until(() => killstreak->killstreakState.active, 0.3f);
        var place = killstreak->Transform3D.Position;
        Assert.Equal(48, place.X.AsFloat, 2f);
        Assert.Equal(0, place.Z.AsFloat, 1f);
        Assert.False(Map.IsMapOpen);
    }

    [Theory]
    [InlineData("keys and mouse")]
    [InlineData("gamepad")]
    [InlineData("fingers")]
    public void AKillstreakIsCalledOnAnEnemyWith(string kind)
    {
        Open("pyro", "hunter-drone");
        var hands = Hands.Of(kind);
        var killstreak = Charge();
        var scoreboard = Objects.Find<ScoreboardManager>()!;
        scoreboard.SetOn(true);
        hands.PressKillstreak();
        Frames(3);
        Assert.False(scoreboard.on, "It would cover the targets.");
        // In the heat of a fight the button is pressed again, which must not keep the targets from reacting.
        hands.PressKillstreak();
        Frames(3);
        hands.ChooseTarget();
        Until(() => killstreak->killstreakState.active, 0.3f);
        var target = LockstepGame.Frame!.GetCharacter(killstreak->killstreakState.target);
        Assert.True(target != null && target->CharacterStatus.Team != Hero->CharacterStatus.Team);
        Assert.Null(Objects.Find<DiscreteTargetUIManager>()!.Host);
    }

    [Fact]
    public void ATargetThatFallsWhileItIsOfferedLeavesTheChoiceToTheOthers()
    {
        Open("pyro", "hunter-drone");
        var killstreak = Charge();
        Tap(Key.R);
        var first = EventSystem.Current!.SelectedObject!.GetComponent<Button>()!;
        Kill(Face(4, 0), Hero);
        Frames(2);
        Assert.False(first.IsInteractable);
        Seconds(0.4f);
        Tap(Key.Return);
        Until(() => killstreak->killstreakState.active, 0.3f);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(30)]
    public void WhoStillLooksAroundOnTheSmallMapHasChosenNoPlaceYet(int drag)
    {
        Open("pyro", "satellite-cannon");
        var killstreak = Charge();
        var place = Map.MapTransform.ScreenRect.At(new(0.5f, 0.2f));
        Devices.MoveMouse(place);
        Frames(2);
        Devices.PressMouse();
        Frames(2);
        Devices.MoveMouse(place + new Vector2(drag, 0));
        Frames(2);
        Tap(Key.R);
        Devices.ReleaseMouse();
        Seconds(0.3f);
        Assert.Equal((true, false), (Map.IsMapOpen, (bool)killstreak->killstreakState.active));

        Hands.Of("keys and mouse").ChooseOnMap();
        Until(() => killstreak->killstreakState.active, 0.3f);
        var camera = CameraController.instance!;
        Assert.InRange(Vector3.Distance(camera.FollowTarget!.Position, camera.Transform.Position - camera.cameraOffset), 0, 2);
    }

    [Fact]
    public void ArrowKeysPointAtTheMapWhileTheHeroStands()
    {
        Open("pyro", "satellite-cannon");
        var killstreak = Charge();
        var place = Hero->Transform2D.Position;
        Tap(Key.R);
        Devices.PressKey(Key.Right);
        Seconds(0.4f);
        Devices.ReleaseKey(Key.Right);
        Tap(Key.Return);
        Until(() => killstreak->killstreakState.active, 0.3f);
        Assert.Equal(48, killstreak->Transform3D.Position.X.AsFloat, 4f);
        Assert.Equal((false, place), (Map.IsMapOpen, Hero->Transform2D.Position));
    }

    [Fact]
    public void AMapThatWasOpenAtTheEndTakesNoKeysOfTheNextMatch()
    {
        Open("pyro", "satellite-cannon");
        Charge();
        Tap(Key.R);
        Assert.True(Map.IsMapOpen);

        Open("pyro");
        var place = Hero->Transform2D.Position;
        Devices.PressKey(Key.Up);
        Seconds(0.4f);
        Assert.NotEqual(place, Hero->Transform2D.Position);
    }

    [Fact]
    public void TargetsThatAreOfferedAtTheEndKeepNoKeysFromTheReport()
    {
        Open("pyro", "hunter-drone");
        Charge();
        Tap(Key.R);
        var picker = Objects.Find<DiscreteTargetUIManager>()!;
        Assert.NotNull(picker.Host);
        Kill(Foe("nexus"), Hero);
        Frames(3);
        Assert.Equal((null, false), (picker.Host, EventSystem.Current!.SendNavigation));
    }

    [Fact]
    public void ACallThatNeedsNoTargetIsHeardOnce()
    {
        Open("pyro", "care-package");
        var killstreak = Charge();
        Tap(Key.R);
        Until(() => killstreak->killstreakState.active, 0.3f);
        Assert.False(LocalInput.killstreakInput!.GetInput(0).KillstreakButton.IsDown);
    }

    [Fact]
    public void AButtonThatComesAfterTheNewsKnowsTheCharge()
    {
        Open("pyro", "care-package");
        var button = Objects.Find<KillstreakButtonCanvasGroupHandler>()!.SceneObject;
        button.SetActive(false);
        var killstreak = Charge();
        button.SetActive(true);
        Frames(2);
        Tap(Key.R);
        Until(() => killstreak->killstreakState.active, 0.3f);
    }

    [Fact]
    public void TheButtonShowsAllThatATickHasCharged()
    {
        Open("pyro", "care-package");
        var killstreak = Charge();
        var behaviour = killstreak->killstreakBehaviour;
        killstreak->killstreakState.chargeMeter = 0;
        StagedEvents.Raise(_ =>
        {
            for (var blow = 0; blow < 2; blow++)
            {
                killstreak->killstreakState.chargeMeter += behaviour.requirement / 4;
                behaviour.ChargeKillstreak(LockstepGame.Frame!, killstreak, default);
            }
        });
        Assert.Equal(0.5f, Objects.Find<KillstreakButtonCanvasGroupHandler>()!.percentImage!.FillAmount, 0.01f);
    }

    private static MiniMapCameraTap Map => Objects.Find<MiniMapCameraTap>()!;
}
