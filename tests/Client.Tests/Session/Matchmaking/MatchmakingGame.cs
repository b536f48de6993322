using Xunit;

namespace Thornmaw.Client.Tests.Matchmaking;

/// <summary>The signed-in game on a server that other players can come to.</summary>
public abstract class MatchmakingGame : OnlineGame
{
    private static readonly string[] Skins = ["pyro", "tracker", "scientist", "duskraptor", "dilophosaurus", "carnotaurus", "pyro-frost"];

    private int _joined;

    protected static MatchMakingService Matchmaking => Get<MatchMakingService>();

    protected static void PressBattle()
    {
        Get<GamePlayConfig>().LoadsLand = false;
        Click("Next/Battle");
        Until(static () => Matchmaking.State != RozarozirState.Null);
    }

    /// <summary>Waits until the loading screen has gone from a running match.</summary>
    protected static void WaitForTheMatch()
    {
        Get<GamePlayConfig>().LoadsLand = false;
        MatchContent.Prepare();
        WaitFor(static () => LockstepGame.Running && Find("Loading screen/Content") is null);
    }

    protected void Open(bool isAlone = false, int groupThreshold = 1, int gameThreshold = 1)
    {
        Server.IsAlone = isAlone;
        Server.Content.TitleData["GroupMatchCountThreshold"] = $"{groupThreshold}";
        Server.Content.TitleData["GameMatchCountThreshold"] = $"{gameThreshold}";
        SignIn();
    }

    /// <summary>Only developers may watch a match.</summary>
    protected void MakeNewAccountsDevelopers() => Server.Content.Start.Data["DevTag"] = "Developer";

    /// <summary>With a match played already, so that the player is matched with others.</summary>
    protected void OpenAsVeteran()
    {
        Server.Content.Start.Data["Stats"] = """{"carnotaurus":{"Played":1}}""";
        Open();
    }

    /// <summary>Runs a match whose master is the game, with a friend who stays in the room whatever becomes of the game.</summary>
    private protected ScriptedPlayer PlayWithAFriend()
    {
        OpenAsVeteran();
        var friend = Players(1)[0];
        // Only the real game can start a match, so it has to be first in the room: the friend has yet to connect.
        friend.Relay.Disconnect();
        MatchServices.Relay!.Connect();
        PressBattle();
        friend.PressBattle();
        WaitFor(() => friend.Roster is not null);
        friend.FinishLoading();
        WaitForTheMatch();
        Assert.True(MatchServices.Relay!.IsMasterClient);
        return friend;
    }

    private protected List<ScriptedPlayer> Players(int count)
    {
        var players = Enumerable.Range(_joined, count)
            .Select(number => ScriptedPlayer.Join(Server, $"Player {number}", Skins[number % Skins.Length])).ToList();
        _joined += count;
        Frames(4);
        return players;
    }
}
