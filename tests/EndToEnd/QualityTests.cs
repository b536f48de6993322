using Thornmaw.Desktop;
using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.EndToEnd;

public sealed class QualityTests
{
    [Theory]
    [InlineData(1 / 60f, 2)]
    [InlineData(1 / 30f, 2)]
    [InlineData(1 / 8f, 0)]
    public void OnlyAMachineThatStaysSlowLosesQuality(float frame, int level)
    {
        var watch = new QualityWatch();
        for (var i = 0; i < 600; i++)
            watch.Note(i % 100 < 3 ? 4 : frame);
        var reached = Quality.Level;
        Quality.Level = 2;
        Assert.Equal(level, reached);
    }
}
