namespace Thornmaw.Engine;

/// <summary>
/// Lasts while a file or a copy sets stored members. Setters run as usual, but events stay silent: who listens may be half
/// made, and nothing has changed for the player.
/// </summary>
internal readonly struct Filling : IDisposable
{
    private static int _depth;

    public static bool IsActive => _depth > 0;

    public static Filling Begin()
    {
        _depth++;
        return default;
    }

    public void Dispose() => _depth--;
}
