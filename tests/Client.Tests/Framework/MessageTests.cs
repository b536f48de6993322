using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests.Framework;

public sealed class MessageTests : RunningGame
{
    private static MessageManager Messages => MessageManager.Instance!;

    private static MessagePrefab[] Open => [.. Objects.FindAll<MessagePrefab>()];

    [Fact]
    public void ErrorsLieOverEachOtherAndFreeTheMenuWhenAllAreClosed()
    {
        OpenMenu();
        Messages.ShowMessage(MessageType.Error,
            new ErrorMessageData { Title = "One", ButtonText = "Try again", CloseCallback = () => Trace.Add("closed one") });
        Messages.ShowMessage(MessageType.Error, new ErrorMessageData { Title = "Two", Body = "Again", ButtonText = "Try again" });
        var (one, two) = (Open[0], Open[1]);
        Assert.Equal(("One", "Two", "Again"), (one.MessageTitle!.Value, two.MessageTitle!.Value, two.MessageBody!.Value));
        Assert.True(one.Transform.SiblingIndex < two.Transform.SiblingIndex);

        // Two clicks in one frame close one popup.
        two.CloseButton!.OnClick.Invoke();
        Messages.CloseMessage(two.SceneObject);
        Assert.True(Windows.IsActive("MessageScreen"));
        one.CloseButton!.Click();
        Assert.False(Windows.IsActive("MessageScreen"));
        Assert.Equal((0, "closed one"), (Messages.ActiveMessages, string.Join(", ", Trace)));

        Messages.ShowMessage(MessageType.Error, new ErrorMessageData());
        Assert.Equal("OK", Open[0].CloseButton!.SceneObject.GetComponentInChildren<Text>()!.Value);
        Open[0].CloseButton!.Click();
        Assert.Single(Trace);
    }

    [Theory]
    [InlineData("Menu", Key.Return, null)]
    [InlineData("Menu", Key.Escape, null)]
    [InlineData("Menu", null, GamepadButton.South)]
    [InlineData("GameplayScene", Key.Return, null)]
    [InlineData("GameplayScene", null, GamepadButton.South)]
    [InlineData("GameplayScene", null, GamepadButton.East)]
    public void EachPressOfAKeyOrButtonClosesOnePopupAlsoWhileTheGameIsPaused(string scene, Key? key, GamepadButton? button)
    {
        Scenes.Load(scene);
        Step(4);
        Clock.Scale = 0;
        var pad = Devices.Gamepads[0];
        pad.Connect();
        Messages.ShowMessage(MessageType.Error, new ErrorMessageData { Body = string.Join('\n', Enumerable.Repeat("A long story.", 60)) });
        Messages.ShowMessage(MessageType.Error, new ErrorMessageData { Body = "Another one." });
        Messages.ShowMessage(MessageType.Success, new SuccessMessageData());
        Step(5);
        Assert.All(Open, popup => Assert.Equal(1, popup.SceneObject.GetComponentInChildren<CanvasGroup>()!.Alpha));
        Assert.True(Open[0].CloseButton!.RectTransform.ScreenRect.Min.Y > 0);

        for (var left = 2; left >= 0; left--)
        {
            // A hand that slips presses twice.
            for (var press = 0; press < 2; press++)
            {
                if (key is { } pressed)
                    Devices.PressKey(pressed);
                else
                    pad.Press(button!.Value);
                Frames(4);
                Devices.ReleaseAll();
                Frames(4);
            }
            Assert.Equal(left, Messages.ActiveMessages);
            Seconds(0.3f);
        }
        Assert.False(EventSystem.IsModal);
    }

    [Fact]
    public void PopupsOutliveTheMenu()
    {
        OpenMenu();
        Messages.ShowMessage(MessageType.Success, new SuccessMessageData { Title = "Saved" });
        Scenes.Load("GameplayScene");
        Step(3);
        Assert.True(Windows.IsActive("MessageScreen"));
        Assert.Single(Open).CloseButton!.Click();
        Assert.False(Windows.IsActive("MessageScreen"));
    }

    [Fact]
    public void AgreeingNeedsATick()
    {
        var opened = new List<string>();
        OpenMenu();
        Application.LinkOpener = uri => opened.Add(uri.AbsoluteUri);
        var data = new AcceptOrCancelMessageData
        {
            ToggleButtonText = "EULA Link",
            Url = "https://example.org/eula",
            AcceptCallback = () => Trace.Add("accepted"),
            CancelCallback = () => Trace.Add("cancelled"),
        };
        Messages.ShowMessage(MessageType.AcceptOrCancel, data);
        var popup = (AcceptOrCancelMessagePrefab)Open[0];
        popup.ToggleButton!.Click();
        Assert.Equal(["https://example.org/eula"], opened);
        popup.AcceptButton!.Click();
        Assert.Equal("Action Needed", Open[1].MessageTitle!.Value);
        Open[1].CloseButton!.Click();
        popup.Toggle!.IsOn = true;
        popup.AcceptButton.Click();
        Assert.Empty(Open);

        Messages.ShowMessage(MessageType.AcceptOrCancel, data);
        Assert.False(popup.Toggle.IsOn);
        popup.CancelButton!.Click();
        Assert.Equal(["accepted", "cancelled"], Trace);
        Assert.Empty(Open);
    }

    [Fact]
    public void AnOutdatedGameCanOnlyBeLeft()
    {
        OpenMenu();
        Messages.ShowMessage(MessageType.UpdateGame, new UpdateGameMessageData { Url = "file:///etc/passwd" });
        var popup = (UpdateGameMessagePrefab)Open[0];
        Application.LinkOpener = uri => Trace.Add(uri.AbsoluteUri);
        popup.AcceptButton!.Click();
        Assert.Empty(Trace);
        Assert.Single(Open);
        popup.CancelButton!.Click();
        Assert.True(Application.IsQuitting);
    }

    [Fact]
    public void DataOfAnotherKindLeavesNothingOverTheMenu()
    {
        OpenMenu();
        Assert.Throws<InvalidCastException>(() => Messages.ShowMessage(MessageType.UpdateGame, new ErrorMessageData()));
        Assert.False(Windows.IsActive("MessageScreen"));
        Messages.ShowMessage((MessageType)99, new ErrorMessageData());
        Assert.Equal(0, Messages.ActiveMessages);
    }
}
