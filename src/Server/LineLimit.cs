using Thornmaw.Services;

namespace Thornmaw.Server;

/// <summary>Lets no address have more lines than a full house needs: each takes memory, whether it says anything or not.</summary>
internal sealed class LineLimit
{
    private readonly Lock _gate = new();
    private readonly Dictionary<string, int> _open = [];

    /// <summary>Runs a line, and counts it for as long as that takes. False when the address has too many already.</summary>
    /// <param name="address">Null for this machine, which has no limit.</param>
    public async Task<bool> Carry(string? address, Func<Task> carry)
    {
        if (address is not null && !TryAdd(address))
            return false;
        try
        {
            await carry();
            return true;
        }
        finally
        {
            if (address is not null)
                Remove(address);
        }
    }

    private bool TryAdd(string address)
    {
        lock (_gate)
        {
            var open = _open.GetValueOrDefault(address);
            if (open >= Limits.LinesPerAddress)
                return false;
            _open[address] = open + 1;
            return true;
        }
    }

    private void Remove(string address)
    {
        lock (_gate)
            if (--_open[address] == 0)
                _open.Remove(address);
    }
}
