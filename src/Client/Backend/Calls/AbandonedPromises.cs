using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Rejects promises of data that will never arrive.</summary>
internal static class AbandonedPromises
{
    /// <summary>Rejects a promise that is still pending. When the program ends there is nobody left to tell.</summary>
    public static void Abandon(this Promise promise, string reason)
    {
        if (promise.IsPending && !Application.IsQuitting && Scenes.Persistent.IsLoaded)
            promise.Reject(new OperationCanceledException(reason));
    }
}
