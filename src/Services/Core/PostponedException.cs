namespace Thornmaw.Services;

/// <summary>
/// Thrown by a handler that can't answer yet. What it has changed is taken back, and it runs again when the condition
/// holds. The client's later requests wait behind it, so they keep their order; other clients are served meanwhile.
/// </summary>
internal sealed class PostponedException(Func<bool> isReady) : Exception
{
    public Func<bool> IsReady { get; } = isReady;
}
