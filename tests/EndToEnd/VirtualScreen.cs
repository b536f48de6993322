using System.Diagnostics;
using SDL;

namespace Thornmaw.EndToEnd;

/// <summary>A screen for windows that this process opens itself, where it has none.</summary>
internal sealed class VirtualScreen : IDisposable
{
    private readonly Process? _server;

    public VirtualScreen(string size = "1280x720")
    {
        if (!OperatingSystem.IsLinux() || !string.IsNullOrEmpty(Environment.GetEnvironmentVariable("DISPLAY")))
            return;
        _server = Process.Start(new ProcessStartInfo("Xvfb", ["-displayfd", "1", "-screen", "0", $"{size}x24", "-nolisten", "tcp"])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        })!;
        // .NET keeps its own copy of the environment, which native libraries don't see.
        _ = SDL3.SDL_setenv_unsafe("DISPLAY", $":{_server.StandardOutput.ReadLine()}", 1);
    }

    public void Dispose()
    {
        if (_server is null)
            return;
        _server.Kill();
        _server.WaitForExit();
        _server.Dispose();
    }
}
