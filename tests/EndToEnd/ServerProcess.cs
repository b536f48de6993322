using System.Diagnostics;
using Thornmaw.Engine;

namespace Thornmaw.EndToEnd;

/// <summary>The server program in a process of its own, with what it prints for its guests.</summary>
internal sealed class ServerProcess : IDisposable
{
    private readonly Process _process;

    /// <param name="port">0 picks a free one.</param>
    /// <param name="programFolder">The folder of a copy that <see cref="Install"/> has made.</param>
    public ServerProcess(string dataFolder, int port = 0, bool isPlain = false, string? programFolder = null)
    {
        string[] arguments = ["--port", $"{port}", "--data", dataFolder];
        _process = Process.Start(new ProcessStartInfo(Path.Combine(programFolder ?? AppContext.BaseDirectory, "Thornmaw.Server"), isPlain
            ? [.. arguments, "--plain"]
            : arguments)
        {
            RedirectStandardOutput = true,
            WorkingDirectory = Directory.CreateDirectory(dataFolder).FullName,
            // The account of a system service has no home folder to keep anything in, and some systems have IPv6 switched off.
            Environment = { ["HOME"] = "/dev/null", ["XDG_DATA_HOME"] = null, ["DOTNET_SYSTEM_NET_DISABLEIPV6"] = isPlain ? "1" : "0" },
        })!;
        try
        {
            Port = int.Parse(NextLine().TrimEnd('.').Split(' ')[^1]);
            while (!isPlain && Fingerprint is null)
                Fingerprint = NextLine().Split("--trust ") is [_, var fingerprint] ? fingerprint : null;
        }
        catch (Exception)
        {
            Dispose();
            throw;
        }
    }

    public int Port { get; }

    public string? Fingerprint { get; }

    /// <summary>Copies the program into a folder, with content of its own below "assets" that a test may change.</summary>
    public static void Install(string folder)
    {
        Copy(AppContext.BaseDirectory, folder, SearchOption.TopDirectoryOnly);
        foreach (var content in new[] { "server", "match" })
            Copy(Content.PathOf(content), Path.Combine(folder, "assets", content), SearchOption.AllDirectories);

        static void Copy(string from, string to, SearchOption depth)
        {
            foreach (var file in Directory.EnumerateFiles(from, "*", depth))
            {
                var copy = Path.Combine(to, Path.GetRelativePath(from, file));
                Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
                File.Copy(file, copy);
            }
        }
    }

    /// <summary>Kills it, without a moment to tidy up.</summary>
    public void Dispose()
    {
        _process.Kill();
        _process.WaitForExit();
    }

    private string NextLine() => _process.StandardOutput.ReadLineAsync().WaitAsync(TimeSpan.FromSeconds(60)).GetAwaiter().GetResult()
        ?? throw new InvalidOperationException("The server ended before it was ready.");
}
