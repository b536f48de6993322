using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests.Framework;

public sealed class SettingsTests : RunningGame
{
    [Fact]
    public void SavingEnergyIsKeptAndAppliedAtTheNextStart()
    {
        var toggle = new SceneObject("Toggle").AddComponent<Toggle>();
        var saver = toggle.SceneObject.AddComponent<BatterySaverToggle>();
        Step();
        Assert.Equal((60, true, false), (Application.TargetFrameRate, Application.KeepScreenOn, toggle.IsOn));
        saver.Toggle(true);
        Assert.Equal((30, false, 1), (Application.TargetFrameRate, Application.KeepScreenOn, Preferences.GetInt("BatterySave")));

        Preferences.Save();
        GameLoop.Reset();
        toggle = new SceneObject("Toggle").AddComponent<Toggle>();
        toggle.SceneObject.AddComponent<BatterySaverToggle>();
        Step();
        Assert.Equal((30, true), (Application.TargetFrameRate, toggle.IsOn));
    }

    [Fact]
    public void TheQuestionForARatingComesOnceADayUntilItIsAnswered()
    {
        var rate = new SceneObject("Rate").AddComponent<RateGame>();
        (rate.mainPanel, rate.ratingMarketPanel, rate.feedBackPanel) = (new("Main"), new("Market"), new("Feedback"));
        rate.link = "https://example.org/thornmaw";
        Application.LinkOpener = uri => Trace.Add(uri.AbsoluteUri);
        Assert.True(Asks(0));
        Assert.False(Asks(23));
        Assert.True(Asks(25));
        rate.CloseWindow(false);
        Assert.True(Asks(50));
        rate.AcceptRating();
        rate.RateMarket();
        Assert.False(Asks(200));
        Assert.Equal(["https://example.org/thornmaw"], Trace);

        bool Asks(int hours)
        {
            rate.HideAll();
            rate.Init(Clock.UtcNow.AddHours(hours));
            return rate.mainPanel!.ActiveSelf && !rate.ratingMarketPanel!.ActiveSelf;
        }
    }

    [Fact]
    public void LettersMoveOneAfterTheOtherAndComeToRest()
    {
        var text = new SceneObject("Text", null, active: false).AddComponent<Text>();
        text.Value = "abc";
        var animator = text.SceneObject.AddComponent<TextCharacterTransformAnimator>();
        text.SceneObject.SetActive(true);
        var rest = text.Vertices.ToArray();
        animator.PlayTextAnimation(0, 0.5f, 1, Resources.Load<AnimatorController>("animation/motions")!.Clips["Letter"]);
        Assert.NotEqual(rest[0], text.Vertices[0]);
        Step(5);
        Assert.Equal(rest[1].Y, text.Vertices[1].Y, 0.01f);
        Assert.NotEqual(rest[9].Y, text.Vertices[9].Y);
        Step(30);
        for (var i = 0; i < rest.Length; i++)
            Assert.Equal(rest[i].Y, text.Vertices[i].Y, 0.01f);
    }
}
