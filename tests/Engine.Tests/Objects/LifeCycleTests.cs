using Xunit;

namespace Thornmaw.Engine.Tests;

public sealed class LifeCycleTests : EngineTest
{
    [Fact]
    public void HooksRunInOrderParentsFirst()
    {
        var parent = new SceneObject("parent", null, active: false);
        Add(parent);
        Add(new SceneObject("child", parent.Transform));
        Assert.Empty(Trace);

        parent.SetActive(true);
        Step();
        parent.Destroy();

        Assert.Equal(
            [
                "parent created", "parent enabled", "child created", "child enabled",
                "parent first", "child first", "parent frame", "child frame", "parent late", "child late",
                "parent disabled", "child disabled", "child destroyed", "parent destroyed",
            ],
            Trace);
        Assert.False(((object)parent).IsAlive());
        Assert.Null(parent.OrNothing());
    }

    [Theory]
    [InlineData("created", "a created, b created, b enabled, a enabled, b first, a first, b frame, a frame, b late, a late")]
    [InlineData("first", "a created, a enabled, a first, b created, b enabled, b first, a frame, b frame, a late, b late")]
    [InlineData("frame", "a created, a enabled, a first, a frame, b created, b enabled, b first, a late, b late")]
    [InlineData("late", "a created, a enabled, a first, a frame, a late, b created, b enabled")]
    public void AnObjectMadeInsideAHookHasItsOwnHooksInOrder(string hook, string expected)
    {
        var a = new SceneObject("a", null, active: false);
        Add(a).On = (_, name) =>
        {
            if (name == hook)
                Add(new SceneObject("b"));
        };
        a.SetActive(true);
        Step();
        Assert.Equal(expected, string.Join(", ", Trace));
    }

    [Fact]
    public void TheFirstHookFindsEverythingBelow()
    {
        var root = new SceneObject("root", null, active: false);
        Add(root).On = (tracer, name) =>
        {
            if (name == "created")
                Assert.Equal(2, tracer.SceneObject.GetComponentsInChildren<Tracer>().Count);
        };
        Add(new SceneObject("child", root.Transform));
        Add(new SceneObject("off", root.Transform, active: false));
        root.SetActive(true);
        Assert.Equal(3, root.GetComponentsInChildren<Tracer>(includeInactive: true).Count);
    }

    [Fact]
    public void HooksMaySwitchAndDestroyWhatTheyBelongTo()
    {
        // Any of these could run a hook twice, or leave an object half active.
        var again = new SceneObject("again");
        Add(again).On = (tracer, name) =>
        {
            if (name == "disabled")
                tracer.SceneObject.SetActive(true);
        };
        again.SetActive(false);
        Assert.True(again.ActiveInHierarchy);
        Assert.Equal(["again created", "again enabled", "again disabled", "again enabled"], Taken());

        var off = new SceneObject("off");
        var component = Add(off);
        component.On = (tracer, name) =>
        {
            if (name == "disabled")
                tracer.Enabled = false;
        };
        component.Enabled = false;
        Assert.False(component.IsActiveAndEnabled);
        Assert.Equal(["off created", "off enabled", "off disabled"], Taken());

        var gone = new SceneObject("gone");
        var sibling = Add(new SceneObject("sibling", gone.Transform));
        Add(new SceneObject("last", gone.Transform)).On = (tracer, name) =>
        {
            if (name != "destroyed")
                return;
            sibling.SceneObject.Destroy();
            tracer.Transform.Parent?.SceneObject.Destroy();
        };
        Taken();
        gone.Destroy();
        Assert.Equal(["sibling disabled", "last disabled", "last destroyed", "sibling destroyed"], Taken());
        Assert.False(sibling.IsAlive());
    }

    [Theory]
    [InlineData("enabled")]
    [InlineData("disabled")]
    public void NobodyMissesAHookBecauseAnotherOneChangedTheOrder(string hook)
    {
        var root = new SceneObject("root");
        string[] names = ["going", "a", "moving", "b", "parts"];
        var tracers = names.Select(name => Add(new SceneObject(name, root.Transform))).ToList();
        var last = Add(tracers[^1].SceneObject);
        root.SetActive(hook == "disabled");
        tracers[0].On = (tracer, name) => Do(name, tracer.SceneObject.Destroy);
        tracers[2].On = (tracer, name) => Do(name, tracer.Transform.MoveToEnd);
        tracers[4].On = (tracer, name) => Do(name, tracer.Destroy);
        Taken();

        root.SetActive(hook == "enabled");

        Assert.Equal([.. names, "parts"], Taken().Where(entry => entry.EndsWith(hook, StringComparison.Ordinal)).Select(entry => entry.Split(' ')[0]));
        Assert.Equal(hook == "enabled", last.IsActiveAndEnabled);

        void Do(string name, Action change)
        {
            if (name == hook)
                change();
        }
    }

    [Fact]
    public void AnObjectThatGoesWhenItIsSwitchedOffTakesAllItsComponentsAlong()
    {
        var both = new SceneObject("both");
        var first = Add(both);
        Add(both);
        first.On = (tracer, name) =>
        {
            if (name == "disabled")
                tracer.SceneObject.Destroy();
        };
        Taken();
        both.SetActive(false);
        Step();
        Assert.Equal(["both disabled", "both disabled", "both destroyed", "both destroyed"], Taken());
    }

    [Fact]
    public void ComponentsFindEachOtherInDestroyHooks()
    {
        var both = new SceneObject("both");
        var (first, second) = (Add(both), Add(both));
        var alive = 0;
        first.On = second.On = (tracer, name) =>
        {
            if (name == "destroyed")
                alive += tracer.SceneObject.GetComponents<Tracer>().Count(found => found.IsAlive());
        };
        both.Destroy();
        Assert.Equal(4, alive);
        Assert.False(first.IsAlive());
    }

    [Fact]
    public void AFaultyHookIsLoggedAndTheOthersRun()
    {
        var faulty = new SceneObject("faulty");
        Add(faulty).On = (_, name) => throw new InvalidOperationException($"{name} went wrong");
        Add(new SceneObject("sound"));
        Trace.Clear();
        Step();
        Assert.Contains("sound late", Trace);
        Assert.Equal(3, Errors.Count);
        Assert.All(Errors, error => Assert.StartsWith("faulty (Tracer): ", error));
        Errors.Clear();
        faulty.GetComponent<Tracer>()!.On = null;
    }

    [Fact]
    public void DestructionCanBePutOff()
    {
        var later = new SceneObject("later", null, active: false);
        later.Destroy(0.25f);
        Step(2);
        Assert.True(later.IsAlive());
        Step();
        Assert.False(later.IsAlive());
    }

    private string[] Taken()
    {
        var taken = Trace.ToArray();
        Trace.Clear();
        return taken;
    }

    private Tracer Add(SceneObject target)
    {
        var active = target.ActiveSelf;
        target.SetActive(false);
        var tracer = target.AddComponent<Tracer>();
        tracer.Trace = Trace;
        target.SetActive(active);
        return tracer;
    }

    private sealed class Tracer : Behaviour
    {
        [NotStored] public List<string> Trace = [];

        public Action<Tracer, string>? On { get; set; }

        protected override void OnCreated() => Note("created");
        protected override void OnEnabled() => Note("enabled");
        protected override void OnFirstFrame() => Note("first");
        protected override void OnFrame() => Note("frame");
        protected override void OnLateFrame() => Note("late");
        protected override void OnDisabled() => Note("disabled");
        protected override void OnDestroyed() => Note("destroyed");

        private void Note(string hook)
        {
            Trace.Add($"{Name} {hook}");
            On?.Invoke(this, hook);
        }
    }
}
