using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>How a video has ended. Only one that was watched to its end pays.</summary>
public enum ShowResult
{
    Failed = 0,
    Skipped = 1,
    Finished = 2,
}

/// <summary>The video that players watch for a reward.</summary>
public interface IRewardedVideo
{
    /// <summary>False while it is playing.</summary>
    bool IsReady { get; }

    /// <summary>Plays it over everything else, and always resolves.</summary>
    Promise<ShowResult> Show();
}

/// <summary>What the end of a video means for its reward.</summary>
public static class ShowResultExtensions
{
    /// <summary>Logs why a video pays nothing.</summary>
    public static bool Pays(this ShowResult result)
    {
        if (result == ShowResult.Failed)
            Log.Error("The ad failed to be shown.");
        else if (result == ShowResult.Skipped)
            Log.Information("The ad was skipped before reaching the end.");
        return result == ShowResult.Finished;
    }
}
