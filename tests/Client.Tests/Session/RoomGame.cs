using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Services;
using Thornmaw.Simulation;

namespace Thornmaw.Client.Tests;

/// <summary>A signed-in game whose room is filled by hand, as matchmaking would leave it. The other members are bare clients.</summary>
public abstract unsafe class RoomGame : OnlineGame
{
    protected const string RoomName = "Casual Game 7";

    protected RoomGame() => Server.Content.Start.Items.AddRange(["mortar", "carnotaurus-magma", "tracker-neon"]);

    protected static RelayClient Relay => MatchServices.Relay!;

    protected static LockstepGameService Starter => Get<LockstepGameService>();

    protected static LoadingUIScreen Cover => Objects.Find<LoadingUIScreen>()!;

    protected static bool IsInMatch => LockstepGame.Running && !Cover.Content!.ActiveSelf;

    protected static GameState State => CharacterView.GetLockstepGameState();

    protected static void GoOnline()
    {
        SignIn();
        Get<GamePlayConfig>().LoadsLand = false;
        Connect();
    }

    protected static void Connect()
    {
        var isInLobby = false;
        Get<RelayUtils>().ConnectToRelay(null, () => isInLobby = true);
        Until(() => isInLobby);
    }

    /// <summary>The first player to enter makes the room, with five bots, and is its master.</summary>
    protected static void Enter(RelayClient relay, string name, RelayTeam team, string? skin = "pyro", int upgrades = 0)
    {
        var bots = new[] { "tracker", "scientist", "duskraptor", "dilophosaurus", "carnotaurus" }
            .Select((botSkin, i) => new MockRelayPlayer { Username = $"Bot{i}", Skin = botSkin, Team = i % 2 == 0 ? RelayTeam.Blue : RelayTeam.Red });
        relay.SetNickname(name);
        relay.SetTeam(team);
        relay.SetPlayerProperties(new()
        {
            [PlayerKeys.Skin] = skin,
            [PlayerKeys.Stats] = new[] { upgrades, upgrades, upgrades, upgrades },
            [PlayerKeys.Level] = 3,
            [PlayerKeys.Killstreak] = "mortar",
            [PlayerKeys.Spectator] = team == RelayTeam.None,
        });
        relay.JoinOrCreateRoom(RoomName, RelayUtils.GetCasualRoomOptions(new PropertyTable
        {
            [RoomKeys.Seed] = 7,
            [RoomKeys.Rating] = 1000,
            [RoomKeys.Tier] = 99,
            [RoomKeys.BotPlayers] = MockRelayPlayer.WriteList(bots),
        }));
        Until(() => relay.InRoom);
        Frames(4);
    }

    protected RelayClient AddMember(string name, RelayTeam team, string? skin = "carnotaurus-magma", int upgrades = 0)
    {
        var client = Server.AddPlayer(name);
        var relay = client.Relay;
        BuyRanks(client, upgrades);
        relay.Connect();
        Until(() => relay.IsConnectedAndReady);
        Enter(relay, name, team, skin, upgrades);
        return relay;
    }

    /// <summary>Makes upgrades free and buys them: the server starts no match in which somebody has ranks that it never sold.</summary>
    protected void BuyRanks(ServiceClient client, int ranks)
    {
        Server.Content.TitleData["ModUpgradeBaseCost"] = Server.Content.TitleData["ModUpgradeCostModifier"] = "0";
        var block = new { Keys = new[] { 0, 1, 2, 3 }, Values = new[] { 5, 5, 5, 5 } };
        for (var bought = 0; bought < ranks; bought += 5)
            client.Accounts.RunScript("PurchaseModUpgrade", block, _ => { }, error => Xunit.Assert.Fail(error.Report));
    }

    protected static void ReportLoaded(RelayClient relay) => relay.RaiseEvent(2, null, toAll: true, cached: true);

    protected static void Leave()
    {
        Relay.Disconnect();
        Await(LobbyScene.Return());
        Seconds(0.5f);
    }

    /// <summary>Lets so much time pass in long frames.</summary>
    protected static void Hurry(float seconds) => Step((int)(seconds * 5), 0.2f);

    protected static FPVector2 PlaceOfSeat(int seat) =>
        LockstepGame.FrameVerified!.GetCharacter(LockstepGame.FrameVerified.Global->GameController.AllPlayers[seat])->Transform2D.Position;

    protected static void Walk(Key key)
    {
        Devices.PressKey(key);
        Seconds(0.5f);
        Devices.ReleaseKey(key);
        Seconds(0.2f);
    }
}
