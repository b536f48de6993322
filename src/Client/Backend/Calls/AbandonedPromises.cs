using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Ends the wait for data that will not come any more.</summary>
internal static class AbandonedPromises
{
    /// <summary>Rejects a promise that is still pending. When the program ends there is nobody left to tell.</summary>
    public static void Abandon(this Promise promise, string reason)
    {
        if (promise.IsPending && !Application.IsQuitting && Scenes.Persistent.IsLoaded)
            promise.Reject(new OperationCanceledException(reason));
    }
}
