namespace Thornmaw.Engine;

/// <summary>
/// Active while stored members are set from a file or by a copy. Setters run as usual, but events stay silent: their listeners
/// may be incomplete, and nothing has changed for the player.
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
