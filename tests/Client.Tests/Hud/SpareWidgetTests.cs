using Thornmaw.Engine;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests.Hud;

/// <summary>The plainer widgets, which other layouts of the HUD may use in place of those on the screen.</summary>
public sealed unsafe class SpareWidgetTests : PlayedMatch
{
    [Fact]
    public void APlainClockCountsAndEndsWithTheWinner()
    {
        Open("pyro");
        var clock = Build<GameTimerHud>(clock => clock.timerText = clock.SceneObject.AddComponent<Text>());
        Seconds(2.1f);
        Assert.Equal($"00:{(int)LockstepGame.Frame!.Global->GameController.GameTimer:00}", clock.timerText.Value);
        StagedEvents.Raise(static events => events.OnGameEnded(Team.Red));
        Seconds(1);
        Assert.Equal("GAME OVER, Red Team Wins", clock.timerText.Value);
    }

    [Fact]
    public void APlainSignOfTheChargeOpensWhenItIsFull()
    {
        Open("pyro");
        var sign = Build<KillstreakButtonUICharger>(sign =>
            (sign.percentImage, sign.killstreakCanvasGroup) = (sign.SceneObject.AddComponent<Image>(), sign.SceneObject.AddComponent<CanvasGroup>()));
        Frames(2);
        Assert.Equal((0, false), (sign.percentImage!.FillAmount, sign.killstreakCanvasGroup!.Interactable));
        Charge();
        Assert.Equal((1, true), (sign.percentImage.FillAmount, sign.killstreakCanvasGroup.Interactable));
    }

    [Fact]
    public void APlainUpgradeButtonSpendsAPointOnlyWhenAsked()
    {
        Open("pyro");
        var button = Build<MobaAbilityUpgradeButton>(static button => (button.buttonNum, button.manager) = (1, Controls));
        var click = new PointerEventData(EventSystem.Current!);
        button.OnPointerClick(click);
        Seconds(0.3f);
        Assert.Equal(-1, Controls.GetAbilityLevelIndex(1));
        Tap(Key.U);
        button.OnPointerClick(click);
        Until(static () => Controls.GetAbilityLevelIndex(1) == 0, 1);
    }

    [Fact]
    public void AHeroHearsWhetherItIsTheOneThatThePlayerAttacks()
    {
        Open("tracker");
        var target = Face(3, 0)->EntityRef;
        var heard = new Dictionary<EntityRef, bool>();
        foreach (var hero in ViewHelper.redHeroViews)
            Build<LocalPlayerTargetingListenerView>(listener => listener.OnEntityTargeted.AddListener(isIt => heard[hero.EntityRef] = isIt), hero.Transform);
        Until(() => LockstepGame.Frame!.GetCharacter(target)->VisionStatus.VisibleToBlueTeam, 1);
        Tap(Key.Space);
        Until(() => heard.ContainsValue(true), 2);
        Assert.Equal([target], heard.Where(static hero => hero.Value).Select(static hero => hero.Key));
        Assert.Equal(3, heard.Count);
    }
}
