namespace Thornmaw.Services;

/// <summary>Count what happened in a match towards the season's challenges.</summary>
internal sealed class SeasonScripts(ScriptWorld world)
{
    private const int EventsInBatch = 2000;

    public void AddTo(Dictionary<string, Func<ScriptCall, object?>> functions)
    {
        functions["ProcessRealtimeDatabaseEvents"] = CountEvents;
        functions["ResetSingleChallenges"] = ResetSingle;
    }

    private object? CountEvents(ScriptCall call)
    {
        var self = call.Self;
        if (world.Database.Find("GameEvents", self.Id, "events") is not { } batch)
            return null;
        var progress = new SeasonProgress(world, self);
        progress.AddMissingChallenges();
        foreach (var entry in batch.Children.Values.Take(EventsInBatch))
        {
            if (entry.Find(["Name"])?.Value is not string name)
                continue;
            if (name == "IncrementChallenge")
                name = entry.Find(["Payload", "key"])?.Value as string ?? "";
            progress.Count(name, entry.Find(["Payload"]));
        }
        progress.Save();
        world.Database.Set(null, "GameEvents", self.Id, "events");
        return null;
    }

    private object? ResetSingle(ScriptCall call)
    {
        var progress = new SeasonProgress(world, call.Self);
        progress.AddMissingChallenges();
        progress.ResetSingleMatch();
        progress.Save();
        return null;
    }
}
