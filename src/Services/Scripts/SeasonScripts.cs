namespace Thornmaw.Services;

/// <summary>Count what happened in a match towards the season's challenges.</summary>
internal sealed class SeasonScripts(ScriptWorld world, MatchReferee referee)
{
    public void AddTo(Dictionary<string, Func<ScriptCall, object?>> functions)
    {
        functions["ProcessRealtimeDatabaseEvents"] = CountEvents;
        functions["ResetSingleChallenges"] = ResetSingle;
    }

    /// <summary>A batch says that something has happened. What it was, the referee sees for itself.</summary>
    private object? CountEvents(ScriptCall call)
    {
        referee.CatchUp(call);
        world.Database.Set(null, "GameEvents", call.Self.Id, "events");
        return null;
    }

    /// <summary>The menu also opens on the way back into a running match, whose progress has to stay.</summary>
    private object? ResetSingle(ScriptCall call)
    {
        var progress = new SeasonProgress(world, call.Self);
        progress.AddMissingChallenges();
        if (!referee.IsAwaited(call.Self))
            progress.ResetSingleMatch();
        progress.Save();
        return null;
    }
}
