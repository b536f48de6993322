using Thornmaw.Lockstep;

namespace Thornmaw.Services;

/// <summary>
/// How many bytes each account has lately made the server send to others. An account that sends far more than any game does
/// has to wait with its next requests, on all its lines, or it would flood the other players' lines until they break.
/// </summary>
internal sealed class Burdens(TimeProvider time)
{
    private readonly Dictionary<string, LeakyBucket> _accounts = [];

    private long Now => time.GetElapsedTime(0).Ticks;

    public void Add(string account, int bytes)
    {
        if (!_accounts.TryGetValue(account, out var burden))
            _accounts[account] = burden = new(Limits.ToldBytesPerSecond);
        burden.Add(bytes, Now);
    }

    public bool IsTooMuch(string? account) => account is not null && _accounts.GetValueOrDefault(account)?.Level(Now) > Limits.ToldBytesAtOnce;

    public void ForgetPaid()
    {
        foreach (var (account, burden) in _accounts)
            if (burden.Level(Now) == 0)
                _accounts.Remove(account);
    }
}
