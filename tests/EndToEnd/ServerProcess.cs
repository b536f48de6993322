using System.Diagnostics;

namespace Thornmaw.EndToEnd;

/// <summary>The server program in a process of its own, with what it prints for its guests.</summary>
internal sealed class ServerProcess : IDisposable
{
    private readonly Process _process;

    /// <param name="port">0 picks a free one.</param>
    public ServerProcess(string dataFolder, int port = 0, bool isPlain = false)
    {
        string[] arguments = ["--port", $"{port}", "--data", dataFolder];
        _process = Process.Start(new ProcessStartInfo(Path.Combine(AppContext.BaseDirectory, "Thornmaw.Server"), isPlain
            ? [.. arguments, "--plain"]
            : arguments)
        {
            RedirectStandardOutput = true,
        })!;
        Port = int.Parse(NextLine().TrimEnd('.').Split(' ')[^1]);
        while (!isPlain && Fingerprint is null)
            Fingerprint = NextLine().Split("--trust ") is [_, var fingerprint] ? fingerprint : null;
    }

    public int Port { get; }

    public string? Fingerprint { get; }

    /// <summary>Kills it, without a moment to tidy up.</summary>
    public void Dispose()
    {
        _process.Kill();
        _process.WaitForExit();
    }

    private string NextLine() => _process.StandardOutput.ReadLineAsync().WaitAsync(TimeSpan.FromSeconds(60)).GetAwaiter().GetResult()
        ?? throw new InvalidOperationException("The server ended before it was ready.");
}
