namespace Thornmaw.Services;

/// <summary>
/// Writes only a few lines a minute and counts the others. Otherwise a client could fill the host's disk by causing the same
/// message over and over.
/// </summary>
internal sealed class LimitedLog(Action<string> log, TimeProvider time, int linesPerMinute = 10)
{
    private const int LineLength = 1500;

    private readonly Lock _gate = new();
    private long _began = time.GetTimestamp();
    private int _lines;

    /// <summary>May be called from any thread.</summary>
    public void Write(string line)
    {
        lock (_gate)
        {
            if (time.GetElapsedTime(_began) >= TimeSpan.FromMinutes(1))
            {
                if (_lines > linesPerMinute)
                    Tell($"{_lines - linesPerMinute} more messages came within a minute and were left out.");
                (_began, _lines) = (time.GetTimestamp(), 0);
            }
            if (++_lines <= linesPerMinute)
                Tell(line.Length <= LineLength ? line : $"{line[..LineLength]}...");
        }
    }

    private void Tell(string line)
    {
        try
        {
            log(line);
        }
        catch (IOException)
        {
            // The terminal was closed, or the disk with the log is full. The server goes on without the line.
        }
    }
}
