using System.Diagnostics;

namespace Thornmaw.EndToEnd;

/// <summary>Runs one of our programs as a player would, on a virtual screen where there is none.</summary>
internal static class GameProcess
{
    public static Task<(int ExitCode, string Output)> Run(string program, params string[] arguments) => Run(program, [], arguments);

    public static async Task<(int ExitCode, string Output)> Run(string program, (string Name, string Value)[] environment, params string[] arguments)
    {
        var path = Path.Combine(AppContext.BaseDirectory, program);
        var needsScreen = OperatingSystem.IsLinux()
            && string.IsNullOrEmpty(Environment.GetEnvironmentVariable("DISPLAY") + Environment.GetEnvironmentVariable("WAYLAND_DISPLAY"));
        var start = needsScreen
            ? new ProcessStartInfo("xvfb-run", ["-a", "-s", "-screen 0 1920x1080x24", path, .. arguments])
            : new ProcessStartInfo(path, arguments);
        foreach (var (name, value) in environment)
            start.Environment[name] = value;
        start.RedirectStandardOutput = start.RedirectStandardError = true;
        using var process = Process.Start(start)!;
        // Only for a program that hangs: a busy machine may take minutes to the first picture.
        using var limit = new CancellationTokenSource(TimeSpan.FromMinutes(10));
        try
        {
            var output = process.StandardOutput.ReadToEndAsync(limit.Token);
            var errors = process.StandardError.ReadToEndAsync(limit.Token);
            await process.WaitForExitAsync(limit.Token);
            return (process.ExitCode, await output + await errors);
        }
        catch (OperationCanceledException)
        {
            process.Kill(entireProcessTree: true);
            throw new TimeoutException($"{program} {string.Join(' ', arguments)} did not end within ten minutes.");
        }
    }
}
