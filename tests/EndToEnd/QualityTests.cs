using Thornmaw.Client;
using Thornmaw.Desktop;
using Thornmaw.Engine;
using Thornmaw.Engine.Tests;
using Xunit;

namespace Thornmaw.EndToEnd;

public sealed class QualityTests : EngineTest
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("thornmaw-quality-");

    public QualityTests() => Application.PersistentFolder = _folder.FullName;

    public override void Dispose()
    {
        (Quality.Level, Quality.LowScale) = (2, 1);
        base.Dispose();
        _folder.Delete(recursive: true);
    }

    [Theory]
    [InlineData(60, 60, 2, 1)]
    [InlineData(30, 30, 2, 1)]
    [InlineData(40, 60, 1, 1)]
    [InlineData(25, 60, 0, 1)]
    [InlineData(12, 60, 0, 0.67f)]
    public void AMachineStepsDownUntilItKeepsUpAndStartsThereNextTime(float rateAtHigh, float rateLimit, int level, float scale)
    {
        Play(Start(), rateAtHigh, seconds: 10, rateLimit);
        Assert.Equal((level, scale), (Quality.Level, Quality.WorldScale));

        Start("Another card");
        Assert.Equal((2, 1), (Quality.Level, Quality.WorldScale));
        Start();
        Assert.Equal((level, scale), (Quality.Level, Quality.WorldScale));
    }

    [Theory]
    [InlineData(2, 1)]
    [InlineData(0, 0.67f)]
    public void ThePlayersLevelStaysAndOnlyTheLowestShrinksTheWorld(int level, float scale)
    {
        var watch = Start();
        Play(watch, rateAtHigh: 12, seconds: 2);
        new SceneObject("Quality", null, active: false).AddComponent<QualitySettingsDropdown>().ValChanged(level);
        Play(watch, rateAtHigh: 12, seconds: 10);
        Assert.Equal((level, scale), (Quality.Level, Quality.WorldScale));

        Start();
        Assert.Equal((level, scale), (Quality.Level, Quality.WorldScale));
    }

    [Fact]
    public void AMachineThatWasOnlyBusyGetsItsQualityBack()
    {
        Play(Start(), rateAtHigh: 40, seconds: 5);
        Play(Start(), rateAtHigh: 60, seconds: 150);
        Assert.Equal(1, Quality.Level);

        Start();
        Assert.Equal(2, Quality.Level);
    }

    private static QualityWatch Start(string renderer = "A card") => new(renderer, isSoftware: false, optionLevel: null);

    /// <summary>Each level is half as fast again as the one above, a smaller world faster by its area; now and then something loads.</summary>
    private static void Play(QualityWatch watch, float rateAtHigh, float seconds, float rateLimit = 60)
    {
        for (var frame = 0; seconds > 0; frame++)
        {
            var rate = MathF.Min(rateLimit, rateAtHigh * MathF.Pow(1.5f, 2 - Quality.Level) / (Quality.WorldScale * Quality.WorldScale));
            watch.Note(frame % 100 < 3 ? 4 : 1 / rate, rateLimit, showsWorld: true);
            seconds -= 1 / rate;
        }
    }
}
