using Thornmaw.Client.Tests.Store;
using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests.Lobby;

/// <summary>Somebody to whom everything happens on every page of the menu, and who still sees what asks for an answer and finds the way home.</summary>
public sealed class InterruptedVisitTests : ChestGame
{
    private static readonly (string Name, Action Open)[] Pages =
    [
        ("home", static () => { }),
        ("the store", static () => Click("Navigation/Store")),
        ("the loadout", static () => Click("Navigation/Loadout")),
        ("the season", static () => Click("Navigation/Season")),
        ("friends", static () => Click("Navigation/Friends")),
        ("the profile", static () => Click("Row/Profile")),
        ("upgrades", static () => Click("Row/Level")),
        ("the tiers", static () => Click("Next/Tier")),
        ("settings", static () => Click("Row/Settings")),
        ("keys and buttons", static () =>
        {
            Click("Row/Settings");
            Click("Keys/Control");
        }),
        ("a chest", static () => Claim("Chest").Fulfil(Gold(30, 20))),
        ("matchmaking", static () => Click("Next/Battle")),
    ];

    [Fact]
    public void OnEveryPageNewsIsSeenAndTheWayLeadsHome()
    {
        (string Name, Action Happen)[] news =
        [
            ("a popup", static () => Get<MessageManager>().ShowError("Not saved", "The disk is full.")),
            ("a promotion", static () => Get<MessageManager>().ShowMessage(MessageType.Promotion, new PromotionMessageData())),
            ("a gamepad", static () => Devices.Gamepads[0].Connect()),
            ("no gamepad", static () => Devices.Gamepads[0].Disconnect()),
            ("a lost connection", LoseConnection),
        ];
        // Only a newcomer's match, or one without other players to wait for, begins at once.
        Server.Content.Start.Data["Stats"] = """{"carnotaurus":{"Played":9}}""";
        Server.IsAlone = false;
        SignIn();
        Action[] waysBack = [static () => Tap(Key.Escape), static () => Tap(GamepadButton.East)];
        foreach (var ((page, open), (what, happen), goBack) in from page in Pages from what in news from way in waysBack select (page, what, way))
        {
            open();
            Seconds(0.5f);
            happen();
            Seconds(0.5f);
            var selected = PathOf(EventSystem.Current!.SelectedObject?.Transform);
            Assert.True(HasSelectionInSight, $"After {what} on {page}, keys press what can't be seen: {selected}.");
            for (var presses = 0; !IsHome; presses++)
            {
                Assert.True(presses < 8, $"After {what} on {page}, no way leads home.");
                goBack();
                Seconds(0.3f);
            }
            if (Server.IsOutOfReach)
                FindConnection();
            Assert.True(Errors.Count == 0, $"After {what} on {page}, errors were logged: {string.Join('\n', Errors)}");
        }
    }

    private void LoseConnection()
    {
        Server.IsOutOfReach = true;
        Get<ServerConnection>().Client.CutLine();
    }

    /// <summary>What the pages could not ask the server has been logged.</summary>
    private void FindConnection()
    {
        Server.IsOutOfReach = false;
        Seconds(1);
        Errors.Clear();
    }
}
