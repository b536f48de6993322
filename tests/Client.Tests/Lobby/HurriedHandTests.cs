using System.Numerics;
using Thornmaw.Driver;
using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests.Lobby;

/// <summary>Somebody who clicks, taps and presses everything twice, and gets what one press gives.</summary>
public sealed class HurriedHandTests : OnlineGame
{
    private const float WithinADoubleClick = 0.13f;

    /// <summary>Controls that end the program, begin a match, or have another price after each purchase.</summary>
    private static readonly string[] LeftOut = ["Quit", "HowToPlay", "First", "Second", "Third", "Fourth", "Fifth", "All"];

    private static readonly string[] Currencies = ["GO", "GE", "BT"];

    private delegate void Hand(Selectable control);

    [Theory]
    [InlineData("")]
    [InlineData("Navigation/Store")]
    [InlineData("Navigation/Loadout")]
    [InlineData("Navigation/Season")]
    [InlineData("Navigation/Friends")]
    [InlineData("Row/Settings")]
    [InlineData("Row/Profile")]
    [InlineData("Row/Level")]
    [InlineData("Next/Tier")]
    [InlineData("Left/Offers")]
    public void EveryControlOfAPageDoesForTwoPressesWhatItDoesForOne(string page)
    {
        Application.LinkOpener = static _ => { };
        foreach (var currency in Currencies)
            Server.Content.Start.Currencies[currency] = currency == "BT" ? 45 : 9000;
        SignIn();
        Get<GamePlayConfig>().LoadsLand = false;
        // A slow line keeps its answers until both presses are over.
        Server.Delay = TimeSpan.FromSeconds(0.2);

        var faults = new List<string>();
        Open(page);
        var names = Objects.FindAll<Selectable>().Where(IsWorthPressing).Select(static control => PathOf(control.Transform)).Distinct().ToList();
        Hand[] hands = [Click, Touch, PressKey, PressButton];
        foreach (var (index, name) in names.Index())
        {
            var hand = hands[index % hands.Length];
            if (Try(page, name, hand, presses: 1) is { } once && Try(page, name, hand, presses: 2) is { } twice && once != twice)
                faults.Add($"{name} by {hand.Method.Name}:\n  once  {once}\n  twice {twice}");
        }
        Errors.Clear();
        Assert.True(names.Count > 2 && faults.Count == 0, string.Join('\n', faults));
    }

    private static bool IsWorthPressing(Selectable control) =>
        control is { IsInteractable: true } and IPointerClickHandler and not TextInput && IsOnTop(control) && !LeftOut.Contains(control.Name);

    private static void Open(string page)
    {
        GoHome();
        if (page != "")
            DrivenGame.Click(page);
        Seconds(1);
    }

    /// <summary>What the presses have changed; null when the control is gone.</summary>
    private string? Try(string page, string name, Hand hand, int presses)
    {
        Open(page);
        if (Objects.FindAll<Selectable>().Find(control => PathOf(control.Transform) == name && IsWorthPressing(control)) is not { } control)
            return null;
        control.Select();
        Seconds(0.5f);
        var before = CountPurchases();
        for (var press = 0; press < presses; press++)
        {
            hand(control);
            Seconds(WithinADoubleClick);
        }
        Seconds(1);
        var windows = Objects.FindAll<WindowView>().Where(static window => window.Content is { ActiveInHierarchy: true }).Select(static window => window.Name);
        return $"{string.Join(' ', windows)}, on top {PathOf(FocusScope.Top?.Transform)}, "
            + $"popup {Popup?.MessageTitle?.Value}, bought {CountPurchases() - before}";
    }

    private int CountPurchases() =>
        new[] { "PurchaseItem", "RequestBattleChest", "PurchaseModUpgrade" }.Sum(Server.CountRequests);

    private static Vector2 MiddleOf(Selectable control) => control.RectTransform.ScreenRect.Center;

    private static void Click(Selectable control)
    {
        if (control.IsAlive())
            Devices.MoveMouse(MiddleOf(control));
        Press(() => Devices.PressMouse(), () => Devices.ReleaseMouse());
    }

    private static void Touch(Selectable control)
    {
        if (control.IsAlive())
            Devices.MoveMouse(MiddleOf(control));
        Press(() => Devices.BeginTouch(0, Devices.MousePosition), () => Devices.EndTouch(0));
    }

    private static void PressKey(Selectable control) => Press(() => Devices.PressKey(Key.Return), () => Devices.ReleaseKey(Key.Return));

    private static void PressButton(Selectable control) =>
        Press(() => Devices.Gamepads[0].Press(GamepadButton.South), () => Devices.Gamepads[0].Release(GamepadButton.South));

    private static void Press(Action down, Action up)
    {
        Frames(1);
        down();
        Frames(2);
        up();
        Frames(1);
    }
}
