using System.Numerics;
using Xunit;

namespace Thornmaw.Engine.Tests.Interface;

public sealed class PointerTests : IDisposable
{
    private readonly Screen _screen = new();
    private readonly List<string> _trace = [];

    public PointerTests()
    {
        _screen.Canvas.SceneObject.AddComponent<GraphicRaycaster>();
        new SceneObject("events").AddComponent<EventSystem>();
        Devices.MoveMouse(new(1900, 1000));
        _screen.Step();
    }

    public void Dispose() => _screen.Dispose();

    [Fact]
    public void AFingerThatMovesOntoAnotherObjectTellsBothInOrder()
    {
        var (button, zone) = (AddTracer("button", 0), AddTracer("zone", 200));
        Devices.BeginTouch(4, Screen.Middle(button));
        _screen.Step();
        Assert.Equal(["button enter 4", "button down 4", "button potential 4"], Take());

        Devices.MoveTouch(4, Screen.Middle(button) + new Vector2(5, 0));
        _screen.Step();
        Assert.Empty(Take());
        Devices.MoveTouch(4, Screen.Middle(zone));
        Devices.EndTouch(4);
        _screen.Step();
        Assert.Equal(
            [
                "zone enter 4", "button begin 4", "button drag 4", "button up 4", "zone drop 4", "button end 4",
                "zone exit 4", "button exit 4",
            ],
            Take());
    }

    [Fact]
    public void AClickNeedsItsReleaseOverTheSameObjectAndCountsQuickOnes()
    {
        var button = AddTracer("button", 0);
        var other = _screen.Add<Image>(400, 0, 100, 100);
        button.RefusesDrags = true;
        foreach (var (pause, target, clicks) in new[] { (1f, button, 1), (0.1f, button, 2), (1f, button, 1), (1f, (Component)other, 0) })
        {
            _screen.Step(pause);
            Devices.MoveMouse(Screen.Middle(button));
            _screen.Step();
            Devices.PressMouse();
            _screen.Step();
            Devices.MoveMouse(Screen.Middle(target));
            Devices.ReleaseMouse();
            Take();
            _screen.Step();
            Assert.Equal(clicks == 0 ? ["button up -1", "button exit -1"] : ["button up -1", $"button click -1 x{clicks}"], Take());
        }
    }

    [Fact]
    public void AButtonThatIsPressedAgainWithinAFrameWasLetGoBefore()
    {
        var (stick, other) = (AddTracer("stick", 0), AddTracer("other", 200));
        foreach (var (next, heard) in new[] { (stick, "stick click -1 x1"), (other, "stick end -1") })
        {
            _screen.Step(1);
            Drag(stick);
            Devices.ReleaseMouse();
            Devices.MoveMouse(Screen.Middle(next));
            Devices.PressMouse();
            _screen.Step();
            Assert.Contains(heard, Take());
            Devices.ReleaseMouse();
        }
    }

    [Fact]
    public void WhatTheSystemTakesAwayIsCancelledAndPressesNothing()
    {
        var button = AddTracer("button", 0);
        Devices.BeginTouch(4, Screen.Middle(button));
        _screen.Step();
        Take();
        Devices.EndTouch(4, cancelled: true);
        _screen.Step();
        Assert.Equal(["button cancel 4", "button up 4", "button exit 4"], Take());

        Devices.MoveMouse(Screen.Middle(button));
        Devices.PressMouse();
        _screen.Step();
        Take();
        Devices.ReleaseAll();
        _screen.Step();
        Assert.Equal(["button cancel -1", "button up -1"], Take());
    }

    [Fact]
    public void AFingerBesideASmallButtonMeansThatOne()
    {
        var clicks = 0;
        _screen.Add<Button>(600, 600, 30, 30).OnClick.AddListener(() => clicks++);
        foreach (var distance in new[] { 30, 45 })
        {
            Devices.BeginTouch(0, new(615, 615 + distance));
            _screen.Step();
            Devices.EndTouch(0);
            _screen.Step();
        }
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void TwoFingersActAtOnce()
    {
        var (stick, aim) = (AddTracer("stick", 0), AddTracer("aim", 200));
        Devices.BeginTouch(0, Screen.Middle(stick));
        Devices.BeginTouch(1, Screen.Middle(aim));
        _screen.Step();
        Devices.MoveTouch(0, Screen.Middle(stick) + new Vector2(0, 30));
        Devices.MoveTouch(1, Screen.Middle(aim) + new Vector2(30, 0));
        _screen.Step();
        Take();
        Devices.EndTouch(0);
        Devices.MoveTouch(1, Screen.Middle(aim) + new Vector2(40, 0));
        _screen.Step();
        Assert.Equal(["stick up 0", "stick click 0 x1", "stick end 0", "stick exit 0", "aim drag 1"], Take());
        Assert.True(EventSystem.Current!.IsPointerOverObject(1));
    }

    [Fact]
    public void WhatTheMouseHoldsIsLetGoWhenAFingerComesDown()
    {
        var (stick, button) = (AddTracer("stick", 0), AddTracer("button", 200));
        Drag(stick);
        Devices.BeginTouch(4, Screen.Middle(button));
        _screen.Step();
        Assert.Contains("stick end -1", Take());

        Devices.ReleaseMouse();
        Devices.EndTouch(4);
        _screen.Step();
        _screen.Step();
        Take();
        Devices.MoveMouse(Screen.Middle(stick));
        _screen.Step();
        Assert.Empty(Take());
    }

    [Fact]
    public void RaysPassWhatDoesNotBlockThem()
    {
        AddTracer("behind", 0);
        var group = _screen.Add<CanvasGroup>(0, 0, 100, 100);
        AddTracer("front", 0, group);
        Assert.Equal("front", Under());
        group.BlocksRaycasts = false;
        Assert.Equal("behind", Under());
        group.BlocksRaycasts = true;
        group.SceneObject.GetComponentInChildren<Image>()!.RayTarget = false;
        Assert.Equal("behind", Under());

        string Under()
        {
            Devices.MoveMouse(new(50, 50));
            _screen.Step();
            return EventSystem.Current!.CurrentModule is PointerInputModule module
                ? module.GetPointerEventData(-1)!.CurrentRaycast.SceneObject!.Name
                : "";
        }
    }

    [Fact]
    public void ADisabledHandlerHearsNothingAndAClearedDragDoesNotFollow()
    {
        var button = AddTracer("button", 0);
        button.RefusesDrags = true;
        Devices.MoveMouse(Screen.Middle(button));
        Devices.PressMouse();
        _screen.Step();
        Devices.MoveMouse(Screen.Middle(button) + new Vector2(40, 0));
        _screen.Step();
        Assert.DoesNotContain("button begin -1", Take());

        button.Enabled = false;
        Devices.ReleaseMouse();
        _screen.Step();
        Assert.Empty(Take());
    }

    private Tracer AddTracer(string name, float x, Component? parent = null)
    {
        var image = _screen.Add<Image>(x, 0, 100, 100, parent, name);
        var tracer = image.SceneObject.AddComponent<Tracer>();
        tracer.Trace = _trace;
        return tracer;
    }

    /// <summary>Takes hold of it with the mouse and pulls.</summary>
    private void Drag(Tracer tracer)
    {
        Devices.MoveMouse(Screen.Middle(tracer));
        Devices.PressMouse();
        _screen.Step();
        Devices.MoveMouse(Screen.Middle(tracer) + new Vector2(0, 30));
        _screen.Step();
        Take();
    }

    private List<string> Take()
    {
        var taken = _trace.ToList();
        _trace.Clear();
        return taken;
    }

    private sealed class Tracer : Behaviour, IPointerEnterHandler, IPointerExitHandler, IPointerDownHandler, IPointerUpHandler,
        IPointerCancelHandler, IPointerClickHandler, IInitializePotentialDragHandler, IBeginDragHandler, IDragHandler, IEndDragHandler, IDropHandler
    {
        public List<string> Trace = [];
        public bool RefusesDrags;

        public void OnPointerEnter(PointerEventData data) => Note("enter", data);
        public void OnPointerExit(PointerEventData data) => Note("exit", data);
        public void OnPointerDown(PointerEventData data) => Note("down", data);
        public void OnPointerUp(PointerEventData data) => Note("up", data);
        public void OnPointerCancel(PointerEventData data) => Note("cancel", data);
        public void OnPointerClick(PointerEventData data) => Trace.Add($"{Name} click {data.PointerId} x{data.ClickCount}");
        public void OnBeginDrag(PointerEventData data) => Note("begin", data);
        public void OnDrag(PointerEventData data) => Note("drag", data);
        public void OnEndDrag(PointerEventData data) => Note("end", data);
        public void OnDrop(PointerEventData data) => Note("drop", data);

        public void OnInitializePotentialDrag(PointerEventData data)
        {
            Note("potential", data);
            if (RefusesDrags)
                data.PointerDrag = null;
        }

        private void Note(string what, PointerEventData data) => Trace.Add($"{Name} {what} {data.PointerId}");
    }
}
