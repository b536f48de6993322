using Thornmaw.Engine;
using Thornmaw.Engine.Tests;
using Xunit;
using ZindleTools.UI;

namespace Thornmaw.Zindle.Tests.Widgets;

public sealed class CounterTests : EngineTest
{
    private readonly Text _label;
    private readonly InterpelatedTextCounter _gold;

    public CounterTests()
    {
        _label = new SceneObject("label").AddComponent<Text>();
        _gold = _label.SceneObject.AddComponent<InterpelatedTextCounter>();
        _gold.textMesh = _label;
        _gold.OnBeginAnimateValue.AddListener(() => Trace.Add($"begin {_gold.IsAnimating}"));
        _gold.OnEndAnimateValue.AddListener(() => Trace.Add($"end {_label.Value} {_gold.IsAnimating}"));
    }

    [Fact]
    public void CountsUpWithinHalfASecond()
    {
        _gold.SetTargetValue(12_345);
        var shown = new List<string>();
        for (var i = 0; i < 5; i++)
        {
            Step();
            shown.Add(_label.Value);
        }
        // The easing sets out fast: a fifth of the time brings nearly a third of the gold.
        Assert.Equal(["3,814", "7,256", "9,987", "11,740", "12,345"], shown);
        Step();
        Assert.Equal(["begin True", "end 12,345 False"], Trace);
    }

    [Fact]
    public void ANewTargetTakesOverFromWhatIsShown()
    {
        _gold.SetTargetValue(100);
        Step(2);
        var half = _gold.CurrentValue;
        _gold.SetTargetValue(0);
        // The first step is taken at once.
        Assert.Equal(half * (1 - MathF.Sin(0.2f * MathF.PI / 2)), _gold.CurrentValue, 4);
        Step(4);
        Assert.True(_gold.IsAnimating);
        _gold.SetCurrentValue(7.9f, "F1");
        Assert.False(_gold.IsAnimating);
        Step(2);
        Assert.Equal("7.9", _label.Value);
        Assert.Equal(["begin True", "begin True"], Trace);
    }

    [Fact]
    public void WithoutATimeItArrivesAtOnce()
    {
        _gold.duration = 0;
        _gold.SetTargetValue(5);
        _gold.SetTargetValue(5);
        Assert.Equal(["begin True", "end 5 False", "begin True", "end 5 False"], Trace);
    }

    [Fact]
    public void AHiddenCounterCountsWhenItIsShown()
    {
        _gold.SceneObject.SetActive(false);
        _gold.SetTargetValue(10);
        Step(9);
        Assert.Equal(0, _gold.CurrentValue);
        _gold.SceneObject.SetActive(true);
        Step(6);
        Assert.Equal("10", _label.Value);
    }

    [Fact]
    public void AGivenTextStaysUntilAValueIsSet()
    {
        _gold.SetCurrentValue(100);
        _gold.SceneObject.SetActive(false);
        _gold.SetText("OWNED");
        _gold.SceneObject.SetActive(true);
        Assert.Equal("OWNED", _label.Value);
        _gold.SetCurrentValue(100);
        Assert.Equal("100", _label.Value);
    }

    [Fact]
    public void AnUnchangedNumberCostsNothing()
    {
        _gold.SetCurrentValue(100.25);
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 1000; i++)
            _gold.CurrentValue = 100 + i / 2000.0;
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }
}
