using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests.Framework;

/// <summary>Every kind of popup over the signed-in game, without a mouse.</summary>
public sealed class PopupDeviceTests : RoomGame
{
    private static readonly Action[] WaysOut =
    [
        static () => Tap(Key.Escape),
        static () => Tap(GamepadButton.East),
        // The button that closes the popup is left of the one that buys.
        static () =>
        {
            Tap(Key.Left);
            Tap(Key.Return);
        },
        static () =>
        {
            Tap(GamepadButton.Left);
            Tap(GamepadButton.South);
        },
    ];

    private static MessageManager Messages => Get<MessageManager>();

    private static bool AreSettingsOpen => Get<SettingsScreenController>().IsOpen;

    [Fact]
    public void InTheMenuEveryPopupClosesAndLeavesThePageAndItsSelection()
    {
        SignIn();
        Click("Navigation/Loadout");
        Seconds(0.5f);
        var selected = EventSystem.Current!.SelectedObject;

        CloseEachInEveryWay(() => Windows.IsActive(MenuWindows.Loadout) && !AreSettingsOpen && EventSystem.Current.SelectedObject == selected);
    }

    [Fact]
    public void InAMatchEveryPopupClosesAndItsKeysDontReachTheHero()
    {
        GoOnline();
        Enter(Relay, "Ada", RelayTeam.Blue);
        Starter.StartGame("popups", true, false, null, null);
        Until(static () => IsInMatch);
        Hurry(8);
        Until(static () => State == GameState.Running);

        CloseEachInEveryWay(static () => !AreSettingsOpen);

        var place = PlaceOfSeat(0);
        Messages.ShowMessage(MessageType.AcceptOrCancel, new AcceptOrCancelMessageData());
        Frames(2);
        Walk(Key.Right);
        Assert.Equal(place, PlaceOfSeat(0));
        Tap(Key.Escape);
        Assert.Equal(1, Messages.ActiveMessages);
        Click("AcceptOrCancel/Cancel");
        Walk(Key.Right);
        Assert.NotEqual(place, PlaceOfSeat(0));

        Tap(Key.Escape);
        CloseEachInEveryWay(static () => AreSettingsOpen);
    }

    private static void CloseEachInEveryWay(Func<bool> isAsBefore)
    {
        // An outdated game can only be left, and terms want an answer.
        foreach (var type in Enum.GetValues<MessageType>().Except([MessageType.UpdateGame, MessageType.AcceptOrCancel]))
            foreach (var (way, press) in WaysOut.Index())
            {
                Messages.ShowMessage(type, DataOf(type));
                Frames(3);
                press();
                Assert.True(Messages.ActiveMessages == 0, $"{type} stays open after way {way}.");
                Assert.True(isAsBefore(), $"Way {way} out of {type} has reached what lies below.");
            }
    }

    private static MessageData DataOf(MessageType type)
    {
        var offer = Get<ShopService>().FindOffer("skins", "pyro-frost")!;
        return type switch
        {
            MessageType.SkinPurchase => new SkinPurchaseMessageData { Offer = offer },
            MessageType.ItemPurchase => new ItemPurchaseMessageData { Offer = offer },
            MessageType.NeedFunds => new NeedFundsMessageData { Offer = offer },
            MessageType.SquadInboxAdded => new SquadInboxAddedMessageData { inviteService = Get<ISquadInviteService>() },
            MessageType.Promotion => new PromotionMessageData(),
            _ => new MessageData(),
        };
    }
}
