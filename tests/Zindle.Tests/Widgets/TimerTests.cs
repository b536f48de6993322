using Thornmaw.Engine;
using Thornmaw.Engine.Tests;
using Xunit;
using ZindleTools.UI;

namespace Thornmaw.Zindle.Tests.Widgets;

public sealed class TimerTests : EngineTest
{
    private readonly Text _label;
    private readonly TimerToTextRenderer _timer;

    public TimerTests()
    {
        _label = new SceneObject("label").AddComponent<Text>();
        _timer = _label.SceneObject.AddComponent<TimerToTextRenderer>();
        _timer.textMesh = _label;
        _timer.AddOnTimeCompleteListener(() => Trace.Add($"over at {_label.Value}"));
    }

    [Fact]
    public void CountsDownAndEndsOnce()
    {
        _timer.SetTimer(3);
        var shown = new List<string> { _label.Value };
        for (var i = 0; i < 40; i++)
        {
            Step();
            if (shown[^1] != _label.Value)
                shown.Add(_label.Value);
        }
        Assert.Equal(["00:00:03", "00:00:02", "00:00:01", "00:00:00"], shown);
        Assert.Equal(["over at 00:00:00"], Trace);
    }

    [Fact]
    public void CountsUpUntilItIsStopped()
    {
        _timer.SetTimer(DateTime.UtcNow.AddSeconds(-59.5), countDown: false);
        Step(6);
        _timer.StopTimer();
        Step(20);
        Assert.Equal("00:01:00", _label.Value);
        Assert.Empty(Trace);
    }

    [Fact]
    public void StartingWithoutAnyTimeEndsAtOnce()
    {
        _timer.runTimerOnStart = false;
        Step();
        _timer.SetTimer(-5, countDown: true);
        Assert.Empty(Trace);
        _timer.StartTimer();
        Assert.Single(Trace);
    }

    [Fact]
    public void ATemplateSetsTheTimeItStartsWith()
    {
        // Reads the theme from the game's own content, before that is replaced.
        _ = Theme.Current;
        using var content = new ContentFolder();
        content.Write("Clock.xml", """
            <Template>
              <Text />
              <TimerToTextRenderer TextMesh="#" SetTimerOnStart="true" TimerFormat="m:ss"><DefaultTimer Minutes="2" Seconds="5" /></TimerToTextRenderer>
            </Template>
            """);
        var clock = Resources.Load<Text>("Clock")!.Instantiate();
        Step();
        Assert.Equal("2:04", clock.Value);
    }
}
