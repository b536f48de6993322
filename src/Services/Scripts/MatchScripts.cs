namespace Thornmaw.Services;

/// <summary>
/// Tell a player what a match has brought. The reports that clients send along are never read: the referee has its own
/// winner and figures, and has booked rating and history by the time that these scripts answer.
/// </summary>
internal sealed class MatchScripts(ScriptWorld world, MatchReferee referee)
{
    private const string Missed = "You hardly played your hero in this match, so it has brought you nothing.";

    public void AddTo(Dictionary<string, Func<ScriptCall, object?>> functions)
    {
        functions["ParseEndGameStatsAndRewardSingle"] = Reward;
        functions["PostGameUpdatePlayerRank"] = call => EndedMatch(call).Rank;
        functions["AddUserMatchHistory"] = call =>
        {
            EndedMatch(call);
            return null;
        };
        functions["KeepUserMatchHistory"] = call =>
        {
            referee.CatchUp(call);
            MatchBookkeeper.KeepInHistory(call.Self, call.Parameter<KeepMatchRequest>().MatchId);
            return null;
        };
    }

    private object? Reward(ScriptCall call)
    {
        var match = EndedMatch(call);
        if (match.WasMissed)
            throw new ScriptException(Missed);
        world.Treasury.PayLastMatch(call.Self);
        return new EndChestRewardResponse { Rewards = match.Rewards };
    }

    private PlayedMatch EndedMatch(ScriptCall call)
    {
        // A player who is in another room by now, to watch or for a lesson, can't be asking about the match before.
        if (call.Self.LastMatch is not { } match || (world.Core.Relay.RoomOf(call.Visitor) is { } room && room.Match?.Id != match.Id))
            throw new ScriptException("The server knows of no match that you have just played.");
        referee.CatchUp(call);
        if (match.Rank is not null)
            return match;
        // A server that was stopped in the last second of a match doesn't know its end.
        throw new ScriptException(match.WasMissed ? Missed
            : referee.Follows(match) ? "This match has not ended."
            : "The server has not seen this match to its end, so it counts for nobody.");
    }
}
