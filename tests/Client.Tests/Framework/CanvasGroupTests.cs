using Thornmaw.Engine;
using Xunit;
using State = Thornmaw.Client.CanvasGroupHandler.CanvasGroupState;

namespace Thornmaw.Client.Tests.Framework;

public sealed class CanvasGroupTests : RunningGame
{
    [Fact]
    public void HandlersOfAnObjectDecideTogether()
    {
        var group = new SceneObject("Panel").AddComponent<CanvasGroup>();
        var (store, lobby) = (Add("Store", new(0.5f, true, false, false)), Add("Lobby", new(0.5f, true, true, true)));
        Tell("screen_time_show", "Store");
        Assert.Equal((0f, false, false, false), Look());
        Tell("screen_time_show", "Lobby");
        Assert.Equal((0.25f, true, false, true), Look());

        // A handler that is switched off has no effect; without any other, the group has its normal values.
        store.Enabled = false;
        lobby.OnHandlerStateChanged();
        Assert.Equal((0.5f, true, true, true), Look());
        lobby.Enabled = false;
        lobby.OnHandlerStateChanged();
        Assert.Equal((1f, true, true, false), Look());

        (float, bool, bool, bool) Look() => (group.Alpha, group.Interactable, group.BlocksRaycasts, group.IgnoreParentGroups);

        WhileWindowClosedCanvasGroupHandler Add(string window, State shown)
        {
            var handler = group.SceneObject.AddComponent<WhileWindowClosedCanvasGroupHandler>();
            (handler.windowName, handler.activeState) = (window, shown);
            return handler;
        }
    }

    [Fact]
    public void OneSignalShowsPartsOfAllScreensAndSurvivesTheMenu()
    {
        OpenMenu();
        var menu = Objects.Find<LobbyScene>()!;
        var panel = new SceneObject("Panel", menu.Transform, active: true);
        panel.AddComponent<CanvasGroup>();
        var handler = panel.AddComponent<WhileUIElementVisibleCanvasGroupHandler>();
        handler.ElementName = "Store/Heroes";
        var button = new SceneObject("Button", menu.Transform, active: false).AddComponent<SetElementVisibleButtonHandler>();
        button.elements = [new() { elementName = "LobbyScreen" }, new() { elementName = "Store/Heroes", show = true }];
        button.SceneObject.SetActive(true);
        Step();
        button.GetComponent<Button>()!.OnClick.Invoke();
        Assert.True(handler.Active);
        button.HideElement("Store/Heroes");
        Assert.Equal((false, 0f), (handler.Active, panel.GetComponent<CanvasGroup>()!.Alpha));

        var signal = Services.GetInstance<SetElementVisibleSignal>();
        menu.SceneObject.Destroy();
        signal.Dispatch("Store/Heroes", true);
        Assert.False(handler.Active);
        Assert.Same(signal, Services.GetInstance<SetElementVisibleSignal>());
    }

    [Fact]
    public void AGroupBreathesOnlyWhileItCanBeSeen()
    {
        var group = new SceneObject("Panel").AddComponent<CanvasGroup>();
        var window = group.SceneObject.AddComponent<WhileWindowClosedCanvasGroupHandler>();
        window.windowName = "Store";
        var breath = group.SceneObject.AddComponent<PingPongCanvasGroupHandler>();
        breath.alphaCurve = Curve.Linear(0, 0, 2, 1);
        Assert.False(breath.Enabled);
        Tell("screen_time_show", "Store");
        Step(10);
        Assert.Equal(0.5f, group.Alpha, 0.01f);
        Step(20);
        Assert.Equal(0.5f, group.Alpha, 0.01f);
        Tell("screen_time_hide", "Store");
        Step();
        Assert.Equal(0, group.Alpha);
    }

    private static void Tell(string eventName, string screen)
    {
        // Windows are told apart only by name, so a new one that is shown and hidden can stand in for any of them.
        var windows = new WindowManager();
        windows.SetCanvasTransform(new SceneObject("Canvas").Transform);
        var view = new SceneObject(screen, null, active: false).AddComponent<WindowView>();
        view.Content = new SceneObject("Content", view.Transform);
        windows.AddWindowInstance(view);
        windows.WindowShow(screen);
        if (eventName == "screen_time_hide")
            windows.WindowHide(screen);
    }
}
