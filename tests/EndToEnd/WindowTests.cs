using SkiaSharp;
using Xunit;

namespace Thornmaw.EndToEnd;

public sealed class WindowTests
{
    [Fact]
    public async Task TheWindowShowsAPicture()
    {
        var path = Path.Combine(Path.GetTempPath(), $"thornmaw-{Environment.ProcessId}.png");
        try
        {
            var run = await GameProcess.Run("Thornmaw.Desktop", "--picture", path, "--after", "0.5");
            Assert.True(run.ExitCode == 0, run.Output);
            using var picture = SKBitmap.Decode(path);
            Assert.Equal((1280, 720), (picture.Width, picture.Height));
            var colors = new HashSet<SKColor>(picture.Pixels);
            Assert.True(colors.Count > 100, $"Only {colors.Count} colours: the picture is as good as empty.");
        }
        finally
        {
            File.Delete(path);
        }
    }

    [Fact]
    public async Task TheSameSceneGivesTheSamePicture()
    {
        var paths = Enumerable.Range(0, 2).Select(i => Path.Combine(Path.GetTempPath(), $"thornmaw-{Environment.ProcessId}-{i}.png")).ToArray();
        try
        {
            foreach (var path in paths)
            {
                var run = await GameProcess.Run("Thornmaw.Desktop", "--scene", "Showcase", "--size", "640x360", "--picture", path, "--after", "2");
                Assert.True(run.ExitCode == 0, run.Output);
            }
            Assert.Equal(File.ReadAllBytes(paths[0]), File.ReadAllBytes(paths[1]));
        }
        finally
        {
            foreach (var path in paths)
                File.Delete(path);
        }
    }

    [Fact]
    public async Task AMistakeOnTheCommandLineIsNamed()
    {
        var run = await GameProcess.Run("Thornmaw.Desktop", "--size", "huge");
        Assert.Equal(2, run.ExitCode);
        Assert.Contains("Not a window size: huge", run.Output);
    }
}
