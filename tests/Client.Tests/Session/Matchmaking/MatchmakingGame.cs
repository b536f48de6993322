using System.Runtime.CompilerServices;
using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests.Matchmaking;

/// <summary>The signed-in game on a server that other players can come to.</summary>
public abstract class MatchmakingGame : OnlineGame
{
    private const float LongFrameSeconds = 0.1f;

    private static readonly string[] Skins = ["pyro", "tracker", "scientist", "duskraptor", "dilophosaurus", "carnotaurus", "pyro-frost"];

    private int _joined;

    protected static MatchMakingService Matchmaking => Get<MatchMakingService>();

    /// <summary>Waits in long frames: the matcher's waits are many seconds in which little happens.</summary>
    protected static void WaitFor(Func<bool> condition, float seconds = 45, [CallerArgumentExpression(nameof(condition))] string text = "")
    {
        for (var passed = 0f; !condition(); passed += LongFrameSeconds)
        {
            Assert.True(passed < seconds, $"Not within {seconds} s: {text}");
            Step(1, LongFrameSeconds);
        }
    }

    protected static void PressBattle()
    {
        Click("Next/Battle");
        Until(static () => Matchmaking.State != RozarozirState.Null);
    }

    /// <summary>Waits until the loading screen has gone from a running match.</summary>
    protected static void WaitForTheMatch()
    {
        // Bodies are sculpted on other threads, by the real clock.
        MatchContent.Prepare();
        SpinWait.SpinUntil(static () => Bodies.Prepared >= 1);
        WaitFor(static () => LockstepGame.Running && Find("Loading screen/Content") is null);
    }

    protected void Open(bool isAlone = false, int groupThreshold = 1, int gameThreshold = 1)
    {
        Server.IsAlone = isAlone;
        Server.Content.TitleData["GroupMatchCountThreshold"] = $"{groupThreshold}";
        Server.Content.TitleData["GameMatchCountThreshold"] = $"{gameThreshold}";
        SignIn();
        Get<GamePlayConfig>().LoadsLand = false;
    }

    /// <summary>With a match played already, so that the player is matched with others.</summary>
    protected void OpenAsVeteran()
    {
        Server.Content.Start.Data["Stats"] = """{"carnotaurus":{"Played":1}}""";
        Open();
    }

    private protected List<ScriptedPlayer> Players(int count)
    {
        var players = Enumerable.Range(_joined, count).Select(number => ScriptedPlayer.Join(Server, $"Player{(char)('A' + number)}", Skins[number])).ToList();
        _joined += count;
        Frames(4);
        return players;
    }
}
