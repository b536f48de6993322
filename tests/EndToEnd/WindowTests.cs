using System.Globalization;
using System.Text.RegularExpressions;
using SkiaSharp;
using Thornmaw.Desktop;
using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.EndToEnd;

public sealed class WindowTests : IDisposable
{
    // Away from the account and the settings of whoever runs the tests.
    private readonly DirectoryInfo _data = Directory.CreateTempSubdirectory("thornmaw-window-");

    public void Dispose() => _data.Delete(recursive: true);

    [Fact]
    public async Task TheWindowShowsAPicture()
    {
        using var picture = SKBitmap.Decode(await TakePicture("--after", "3"));
        Assert.Equal((1280, 720), (picture.Width, picture.Height));
        var colors = new HashSet<SKColor>(picture.Pixels);
        Assert.True(colors.Count > 100, $"Only {colors.Count} colours: the picture is as good as empty.");
    }

    [Fact]
    public async Task TheSameSceneGivesTheSamePicture()
    {
        string[] options = ["--scene", "Showcase", "--size", "640x360", "--after", "2"];
        Assert.Equal(await TakePicture(options), await TakePicture(options));
    }

    [Theory]
    [InlineData(1024, 600)]
    // A desktop that enlarges a usual screen twofold leaves this much.
    [InlineData(960, 540)]
    public void TheWholeWindowIsSeenOnASmallScreen(int width, int height)
    {
        var screens = Environment.GetEnvironmentVariable("DISPLAY") + Environment.GetEnvironmentVariable("WAYLAND_DISPLAY");
        Assert.SkipUnless(OperatingSystem.IsLinux() && screens == "", "Only a virtual screen can be made small.");
        using var screen = new VirtualScreen($"{width}x{height}");
        using var window = new NativeWindow(new Options());
        Assert.True(window.Size.X < width && window.Size.Y < height, $"The window is {window.Size}.");
    }

    [Theory]
    [InlineData("MESA_GL_VERSION_OVERRIDE", "2.1", "OpenGL 3.3")]
    [InlineData("SDL_VIDEO_DRIVER", "none", "a screen")]
    public async Task WhatTheMachineLacksIsNamedOnTheConsoleAndInAFile(string variable, string value, string lack)
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Only Mesa can pretend to be old.");
        // On a desktop, a box would wait for somebody to close it.
        (string, string)[] poorMachine = [(variable, value), ("LIBGL_ALWAYS_SOFTWARE", "1"), ("WAYLAND_DISPLAY", ""), ("XDG_CURRENT_DESKTOP", "")];
        var run = await GameProcess.Run("Thornmaw.Desktop", poorMachine, "--data", _data.FullName);
        Assert.Equal(1, run.ExitCode);
        Assert.StartsWith($"Thornmaw needs {lack}", run.Output);
        Assert.Contains(run.Output.Trim(), File.ReadAllText(Path.Combine(_data.FullName, "crash.txt")));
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

    private async Task<byte[]> TakePicture(params string[] options)
    {
        var path = Path.Combine(_data.FullName, "picture.png");
        var run = await GameProcess.Run("Thornmaw.Desktop", ["--data", _data.FullName, "--picture", path, .. options]);
        Assert.True(run.ExitCode == 0, run.Output);
        return await File.ReadAllBytesAsync(path, TestContext.Current.CancellationToken);
    }
}
