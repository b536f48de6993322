using Thornmaw.Lockstep;

namespace Thornmaw.Arena;

/// <summary>Shows what the simulation complains about, each complaint once: most come back every tick.</summary>
internal sealed class MatchLog
{
    private readonly Dictionary<string, int> _counts = [];

    public MatchLog()
    {
        SimulationLog.OnWarning = text => Show("warning: " + text);
        SimulationLog.OnException = exception => Show(exception.ToString());
        SimulationLog.OnError = text => Show("error: " + text, isError: true);
    }

    public int Errors { get; private set; }

    public void Summarise()
    {
        foreach (var (text, count) in _counts)
            if (count > 1)
                Console.Error.WriteLine($"{count} times: {text.Split('\n')[0]}");
    }

    private void Show(string text, bool isError = false)
    {
        // Several matches may run at once.
        lock (_counts)
        {
            if (isError)
                Errors++;
            if (_counts.TryGetValue(text, out var count))
            {
                _counts[text] = count + 1;
                return;
            }
            _counts[text] = 1;
            Console.Error.WriteLine(text);
        }
    }
}
