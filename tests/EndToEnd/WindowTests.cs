using System.Globalization;
using System.Text.RegularExpressions;
using SkiaSharp;
using Thornmaw.Engine;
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

    [Theory]
    [InlineData("MESA_GL_VERSION_OVERRIDE", "2.1", "OpenGL 3.3")]
    [InlineData("SDL_VIDEO_DRIVER", "none", "a screen")]
    public async Task WhatTheMachineLacksIsNamedOnTheConsoleAndInAFile(string variable, string value, string lack)
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Only Mesa can pretend to be old.");
        var folder = Directory.CreateTempSubdirectory("thornmaw-crash-");
        try
        {
            // On a desktop, a box would wait for somebody to close it.
            (string, string)[] poorMachine = [(variable, value), ("LIBGL_ALWAYS_SOFTWARE", "1"), ("WAYLAND_DISPLAY", ""), ("XDG_CURRENT_DESKTOP", "")];
            var run = await GameProcess.Run("Thornmaw.Desktop", poorMachine, "--data", folder.FullName);
            Assert.Equal(1, run.ExitCode);
            Assert.StartsWith($"Thornmaw needs {lack}", run.Output);
            Assert.Contains(run.Output.Trim(), File.ReadAllText(Path.Combine(folder.FullName, "crash.txt")));
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }

    // Most drivers do what is meant by such a call, so no picture here would show the mistake.
    [Fact]
    public void NoShaderHasASmoothstepWithFallingEdges() => Assert.Empty(
        from file in Directory.GetFiles(Content.PathOf("shaders"))
        from call in Regex.Matches(File.ReadAllText(file), @"smoothstep\((-?[\d.]+), *(-?[\d.]+),")
        where float.Parse(call.Groups[1].Value, CultureInfo.InvariantCulture) >= float.Parse(call.Groups[2].Value, CultureInfo.InvariantCulture)
        select $"{Path.GetFileName(file)}: {call.Value} needs falloff");

    [Fact]
    public async Task AMistakeOnTheCommandLineIsNamed()
    {
        var run = await GameProcess.Run("Thornmaw.Desktop", "--size", "huge");
        Assert.Equal(2, run.ExitCode);
        Assert.Contains("Not a window size: huge", run.Output);
    }
}
