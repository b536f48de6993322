using Thornmaw.Engine;
using Thornmaw.Engine.Tests;
using Xunit;

namespace Thornmaw.Client.Tests.Framework;

public sealed class WindowTests : EngineTest
{
    private static readonly string[] Chain = ["First", "Second", "Third"];

    private readonly WindowManager _windows = new();
    private readonly string _folder = Directory.CreateTempSubdirectory("thornmaw-windows").FullName;
    private readonly string _before = Content.Folder;

    public WindowTests()
    {
        Directory.CreateDirectory(Path.Combine(_folder, "Windows"));
        foreach (var name in (string[])["theme.xml", "controls.txt"])
            File.Copy(Path.Combine(_before, name), Path.Combine(_folder, name));
        Write("Store", "DrawOrder='2'");
        Write("Lobby", "DrawOrder='1'");
        Write("Header", "DrawOrder='3' HideOnHideAll='false'");
        Write("Offer", "DrawOrder='4' DestroyOnClose='true'");
        foreach (var name in Chain)
            Write(name, "");
        Content.Folder = _folder;
        _windows.AddWindowsFromResources();
        NewCanvas();
        WindowManager.OnWindowEvent += (name, data) =>
        {
            var values = (Dictionary<string, object>)data;
            Trace.Add($"{name[12..]} {values["screen"]}{(values.TryGetValue("fromScreen", out var from) ? $" from '{from}'" : "")}");
        };

        void Write(string name, string settings) => File.WriteAllText(Path.Combine(_folder, "Windows", name + ".xml"),
            $"<Template Name='{name}' Active='false'><RectTransform /><WindowView Content='#Content' {settings} /><Object "
                + $"Name='Content' Active='false' /></Template>");
    }

    public override void Dispose()
    {
        base.Dispose();
        Content.Folder = _before;
        Directory.Delete(_folder, recursive: true);
        GC.SuppressFinalize(this);
    }

    [Fact]
    public void WindowsOpenInTheirOrderAndClose()
    {
        var store = _windows.WindowShow("Store")!;
        _windows.WindowShow("Header");
        _windows.WindowShow("Lobby");
        _windows.WindowShow("Nothing");
        Assert.Equal(["Lobby", "Store", "Header"], _windows.GetCanvasTransform()!.Children.Select(child => child.Name));
        Assert.Equal(["show Store from ''", "show Lobby from 'Header'", "show Nothing from 'Lobby'"], Trace);

        Trace.Clear();
        Assert.Same(store, _windows.WindowHide("Store"));
        Assert.True(store.ActiveInHierarchy && !_windows.IsActive("Store"));
        _windows.WindowHide("Store");
        _windows.HideAll();
        Assert.True(_windows.IsActive("Header"));
        _windows.HideAll(forceAll: true);
        Assert.False(_windows.IsActive("Header"));
        Assert.Equal(["hide Store", "hide Lobby", "hide Header"], Trace);
        Assert.Same(store, _windows.WindowShow("Store"));
    }

    [Fact]
    public void ADestroyedWindowIsMadeAnew()
    {
        var offer = _windows.WindowShow("Offer")!;
        Assert.Null(_windows.WindowHide("Offer"));
        Assert.True(offer.IsDestroyed);
        var next = _windows.WindowShow("Offer");
        Assert.True(next.IsAlive() && next != offer);

        // The same when the window was destroyed with its scene.
        var lobby = _windows.WindowShow("Lobby")!;
        _windows.GetCanvasTransform()!.SceneObject.Destroy();
        Assert.Null(_windows.WindowShow("Lobby"));
        Assert.Equal("You must call SetCanvasTransform(canvasTransform) before calling WindowShow.", Assert.Single(Errors));
        Errors.Clear();
        NewCanvas();
        Assert.NotSame(lobby, _windows.WindowShow("Lobby"));
    }

    [Fact]
    public void AWindowThatStandsInTheSceneIsTakenOver()
    {
        var standing = new SceneObject("Lobby", _windows.GetCanvasTransform());
        standing.AddComponent<WindowView>().DrawOrder = 9;
        _windows.WindowShow("Store");
        Assert.Same(standing, _windows.WindowShow("Lobby"));
        Assert.Equal(1, standing.Transform.SiblingIndex);
    }

    [Fact]
    public void ComponentsOfAWindowFollowIt()
    {
        var window = _windows.WindowShow("Store")!;
        var button = new SceneObject("X", window.Transform).AddComponent<Button>();
        var close = window.AddComponent<CloseButtonComponent>();
        (close.CloseButtons, close.OnClose) = ([button], () => Trace.Add("close"));
        var timer = window.AddComponent<TimedCloseComponent>();
        (timer.CloseAfter, timer.Data, timer.OnClose) = (0.35f, "late", data => Trace.Add($"{data}"));
        var (shown, hidden) = (window.AddComponent<TriggerEventOnShow>(), window.AddComponent<TriggerEventOnHide>());
        shown.onShow.AddListener(() => Trace.Add("shown"));
        hidden.onHide.AddListener(() => Trace.Add("hidden"));
        Trace.Clear();

        _windows.WindowShow("Store");
        _windows.WindowShow("Store");
        button.Click();
        Devices.PressKey(Key.Escape);
        Step();
        Devices.ReleaseKey(Key.Escape);
        Step(4);
        Assert.Equal(["shown", "close", "close", "late"], Trace.Where(step => !step.Contains("Store")));

        Trace.Clear();
        _windows.WindowShow("Store");
        _windows.WindowHide("Store");
        _windows.WindowHide("Store");
        button.Click();
        Step(5);
        Assert.Equal(["hidden"], Trace.Where(step => !step.Contains("Store")));
    }

    [Fact]
    public void OfEqualWindowsTheNewestLiesOnTopAndEscapeGoesBackOneStep()
    {
        for (var i = 0; i < Chain.Length; i++)
        {
            var (name, before) = (Chain[i], i > 0 ? Chain[i - 1] : "Lobby");
            _windows.WindowShow(name)!.AddComponent<CloseButtonComponent>().OnClose = () =>
            {
                _windows.WindowHide(name);
                _windows.WindowShow(before);
            };
        }
        Assert.Equal(Chain, _windows.GetCanvasTransform()!.Children.Select(child => child.Name));

        _windows.HideAll();
        _windows.WindowShow("Third");
        Devices.PressKey(Key.Escape);
        Step(3);
        Assert.Equal(["Second"], Chain.Where(_windows.IsActive));
    }

    [Fact]
    public void AFaultyWindowIsNamedAndTheOthersStillOpen()
    {
        File.WriteAllText(Path.Combine(_folder, "Windows", "Broken.xml"), "<Template Name='Broken'><Nonsense /></Template>");
        var windows = new WindowManager();
        windows.AddWindowsFromResources();

        Assert.NotNull(windows.GetWindowView("Store"));
        Assert.Contains("Broken.xml", Assert.Single(Errors));
        Errors.Clear();
    }

    private void NewCanvas()
    {
        var canvas = new SceneObject("Canvas");
        canvas.AddComponent<Canvas>();
        _windows.SetCanvasTransform(canvas.Transform);
    }
}
