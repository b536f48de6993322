using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

// Seats that no human takes: each group's creator fills those of the group, the room's master all that are left.
public sealed partial class MatchMakingService
{
    private const string NamelessBot = "Bot";

    private void PopulateGroupBots()
    {
        _run.HasWrittenGroupBots = true;
        // If the group's creator has left, the player who takes over keeps the bots that the group has already been shown.
        List<MockRelayPlayer> bots = [.. _run.GroupBots];
        FillTeam(bots, RelayTeam.Red, GroupSize);
        _run.Group!.Child(MatchRecords.Bots).ProposeRawJson(MockRelayPlayer.WriteList(bots));
    }

    // All in one write, so that nobody starts with a count of humans and a list of bots that don't belong together.
    private void BuildBots(List<MockRelayPlayer> bots, int redHumans, int blueHumans, int expectedUserCount)
    {
        Publish(NotifyType.Publish, UiMatchStates.PopulatingMatchBots);
        FillTeam(bots, RelayTeam.Red, redHumans);
        FillTeam(bots, RelayTeam.Blue, blueHumans);
        var json = MockRelayPlayer.WriteList(bots);
        SetRoomProperties(new()
        {
            [RoomKeys.Red] = redHumans,
            [RoomKeys.Blue] = blueHumans,
            // In rooms of matchmaking, the server has set a seed already.
            [RoomKeys.Seed] = RoomProperties.GetValueOrDefault(RoomKeys.Seed) ?? (int)(Clock.UtcNow.Ticks & int.MaxValue),
            [RoomKeys.StartTime] = (float)Relay.ServerTime,
            [RoomKeys.BotPlayers] = json,
            [RoomKeys.ExpectedUserCount] = expectedUserCount,
        });
        if (_run.GameId is not { } matchId)
            return;
        var list = Database.BotList(matchId);
        list.SetRawJson(json);
        list.RemoveOnDisconnect();
    }

    private void FillTeam(List<MockRelayPlayer> bots, RelayTeam team, int humans)
    {
        var seats = Math.Max(0, MaxTeamSize - humans);
        // A human who has joined late takes the seat of a bot.
        foreach (var surplus in bots.FindAll(bot => bot.Team == team).Skip(seats))
            bots.Remove(surplus);
        for (var taken = bots.Count(bot => bot.Team == team); taken < seats; taken++)
            bots.Add(new() { Team = team, Username = PickBotName(bots), Skin = BotSkinChooser.GetRandomClassSkin(bots).Skin });
    }

    private string PickBotName(List<MockRelayPlayer> bots)
    {
        var all = TitleData.BotNames;
        var free = all.Where(name => !bots.Exists(bot => bot.Username == name)).ToList();
        var names = free.Count > 0 ? free : all;
        return names.Count > 0 ? names[Dice.Range(0, names.Count)] : NamelessBot;
    }
}
