using Thornmaw.Engine;
using Thornmaw.Engine.Tests;
using Xunit;
using ZindleTools.API;
using ZindleTools.Events;

namespace Thornmaw.Zindle.Tests.WiredEvents;

public sealed class ZindleEventTests : EngineTest
{
    private readonly Receiver _receiver;

    public ZindleEventTests() => _receiver = new SceneObject("receiver").AddComponent<Receiver>();

    [Fact]
    public void StoredListenersComeFirstAndRuntimeOnesInOrder()
    {
        var saying = new StringEvent();
        saying.AddListener(_receiver.Hear);
        saying.AddListener(_receiver.Hear);
        saying.AddListener(text => _receiver.Heard.Add($"last {text}"));
        Wire(saying, nameof(Receiver.Note), [ZindleArgumentType.Integer, ZindleArgumentType.Dynamic], 7);

        saying.Invoke("a");
        saying.RemoveListener(_receiver.Hear);
        saying.Invoke("b");
        saying.RemoveAllListeners();
        saying.Invoke("c");

        Assert.Equal(["7 a", "a", "a", "last a", "7 b", "last b", "7 c"], _receiver.Heard);
    }

    [Fact]
    public void ACopyCallsItsOwnObjects()
    {
        var template = new SceneObject("template", null, active: false);
        var sender = template.AddComponent<Sender>();
        var inner = new SceneObject("inner", template.Transform).AddComponent<Receiver>();
        sender.Said.internalCalls.AddPersistentListener(inner, typeof(Receiver).GetMethod(nameof(Receiver.Meet)), [0], [inner.Transform]);
        sender.Said.Invoke("first");
        sender.Said.AddListener(_ => Assert.Fail("Listeners added by code stay behind."));

        var copy = template.Instantiate();
        copy.GetComponent<Sender>()!.Said.Invoke("second");

        var copied = copy.GetComponentInChildren<Receiver>(includeInactive: true)!;
        Assert.Same(copied.Transform, copied.Met);
        Assert.Same(inner.Transform, inner.Met);
    }

    [Theory]
    // The exact overload wins over a more general one, wherever it stands.
    [InlineData(nameof(Receiver.Play), ZindleArgumentType.String, "x", "string x")]
    [InlineData(nameof(Receiver.Play), ZindleArgumentType.Integer, 3, "object 3")]
    [InlineData(nameof(Receiver.Play), ZindleArgumentType.Bool, true, "object True")]
    [InlineData("set_Volume", ZindleArgumentType.Float, 0.5f, "volume 0.5")]
    [InlineData(nameof(Receiver.OnlyInts), ZindleArgumentType.Float, 0.5f, null)]
    [InlineData("Missing", ZindleArgumentType.Float, 0.5f, null)]
    public void TheMethodIsChosenByTheArguments(string method, ZindleArgumentType kind, object value, string? expected)
    {
        var raised = new ActionEvent();
        Wire(raised, method, [kind], value);

        raised.Invoke();

        Assert.Equal(expected is null ? [] : [expected], _receiver.Heard);
    }

    [Fact]
    public void DynamicArgumentsCanSwapPlaces()
    {
        var pair = new ZindleEvent<string, int>();
        Wire(pair, nameof(Receiver.Note), [ZindleArgumentType.Dynamic, ZindleArgumentType.Dynamic]);
        pair.internalCalls.SetDynamicArguments(0, _receiver, typeof(Receiver).GetMethod(nameof(Receiver.Note)), [0, 1], [1, 0]);

        pair.Invoke("a", 5);

        Assert.Equal(["5 a"], _receiver.Heard);
    }

    [Fact]
    public void RaisingAnEventFromItsOwnListenerLeavesTheOuterCallAlone()
    {
        var saying = new StringEvent();
        saying.AddListener(text =>
        {
            if (text != "outer")
                return;
            saying.AddListener(late => _receiver.Heard.Add($"late {late}"));
            saying.Invoke("inner");
        });
        saying.AddListener(_receiver.Hear);

        saying.Invoke("outer");

        Assert.Equal(["inner", "late inner", "outer"], _receiver.Heard);
    }

    [Fact]
    public void AFailureEndsTheCallButNotTheEvent()
    {
        var saying = new StringEvent();
        var fails = true;
        saying.AddListener(_ => { if (fails) throw new InvalidOperationException(); });
        saying.AddListener(_receiver.Hear);
        Assert.Throws<InvalidOperationException>(() => saying.Invoke("a"));
        fails = false;
        saying.Invoke("b");
        Assert.Equal(["b"], _receiver.Heard);
    }

    [Fact]
    public void WhatIsGoneOrSilencedIsSkipped()
    {
        var raised = new ActionEvent();
        Wire(raised, nameof(Receiver.Play), [ZindleArgumentType.String], "a");
        GameLoop.IsPlaying = false;
        raised.Invoke();
        raised.SetCallState(0, ListenerCallState.EditorAndRuntime);
        raised.Invoke();
        GameLoop.IsPlaying = true;
        _receiver.SceneObject.Destroy();
        raised.Invoke();
        Assert.Equal(["string a"], _receiver.Heard);
    }

    [Fact]
    public void RefusedListenersSayWhy()
    {
        var raised = new ActionEvent();
        var calls = raised.internalCalls;
        Assert.Throws<ArgumentNullException>(() => calls.AddPersistentListener(_receiver, null));
        Assert.Contains("static", Assert.Throws<ArgumentException>(
            () => calls.AddPersistentListener(_receiver, typeof(Receiver).GetMethod(nameof(Receiver.Shared)))).Message);
        Assert.Throws<ArgumentException>(() => calls.AddPersistentListener(null, typeof(Receiver).GetMethod(nameof(Receiver.OnlyInts))));
        Assert.Equal(3, raised.GetPersistentEventCount());
        raised.Invoke();
    }

    [Fact]
    public void RaisingWithAReferenceAllocatesNothing()
    {
        var saying = new StringEvent();
        saying.AddListener(static _ => { });
        Wire(saying, nameof(Receiver.Count), [ZindleArgumentType.Integer, ZindleArgumentType.Dynamic], 1);
        saying.Invoke("warm");

        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 100_000; i++)
            saying.Invoke("text");

        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
        Assert.Equal(100_001, _receiver.Counted);
    }

    private void Wire(ZindleEventBase target, string method, ZindleArgumentType[] kinds, params object[] fixedValues)
    {
        var calls = target.internalCalls;
        var index = calls.AddPersistentListener(_receiver, typeof(Receiver).GetMethod(nameof(Receiver.Nothing)));
        calls.InitalizeArgumentList(index, kinds);
        // Any method of that name will do: which one is called is decided by the arguments.
        var named = typeof(Receiver).GetMethods().LastOrDefault(found => found.Name == method);
        if (named is null)
        {
            calls.ClearPersistentListener(index);
            return;
        }
        calls.SetStaticArguments(index, _receiver, named, [.. Enumerable.Range(0, fixedValues.Length)], fixedValues);
        var free = Enumerable.Range(0, kinds.Length).Where(i => kinds[i] == ZindleArgumentType.Dynamic).ToArray();
        if (free.Length > 0)
            calls.SetDynamicArguments(index, _receiver, named, free, new int[free.Length]);
    }

    private sealed class Sender : Behaviour
    {
        public StringEvent Said = new();
    }

    private sealed class Receiver : Behaviour
    {
        public readonly List<string> Heard = [];

        public Transform? Met { get; private set; }

        public int Counted { get; private set; }

        public float Volume { get => 0; set => Heard.Add(FormattableString.Invariant($"volume {value}")); }

        public void Nothing() => Heard.Add("nothing");
        public void Hear(string text) => Heard.Add(text);
        public void Note(int number, string text) => Heard.Add($"{number} {text}");
        public void Meet(Transform other) => Met = other;
        public void Count(int step, string text) => Counted += step;
        public void Play(object value) => Heard.Add($"object {value}");
        public void Play(string value) => Heard.Add($"string {value}");
        public void OnlyInts(int value) => Heard.Add($"int {value}");
        public static void Shared() => throw new InvalidOperationException();
    }
}
