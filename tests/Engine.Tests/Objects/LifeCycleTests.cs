using Xunit;

namespace Thornmaw.Engine.Tests.Objects;

public sealed class LifeCycleTests : IDisposable
{
    private static readonly List<string> Trace = [];

    public LifeCycleTests()
    {
        GameLoop.Reset();
        Trace.Clear();
    }

    public void Dispose() => GameLoop.Reset();

    [Fact]
    public void HooksRunInOrderParentsFirst()
    {
        var parent = new SceneObject("parent", null, active: false);
        parent.AddComponent<Tracer>();
        new SceneObject("child", parent.Transform).AddComponent<Tracer>();
        Assert.Empty(Trace);

        parent.SetActive(true);
        GameLoop.Step(0.1f);
        parent.Destroy();

        Assert.Equal(
            [
                "parent created", "parent enabled", "child created", "child enabled",
                "parent first", "child first", "parent frame", "child frame", "parent late", "child late",
                "parent disabled", "child disabled", "child destroyed", "parent destroyed",
            ],
            Trace);
        Assert.False(((object)parent).IsAlive());
    }

    private sealed class Tracer : Behaviour
    {
        protected override void OnCreated() => Trace.Add($"{Name} created");
        protected override void OnEnabled() => Trace.Add($"{Name} enabled");
        protected override void OnFirstFrame() => Trace.Add($"{Name} first");
        protected override void OnFrame() => Trace.Add($"{Name} frame");
        protected override void OnLateFrame() => Trace.Add($"{Name} late");
        protected override void OnDisabled() => Trace.Add($"{Name} disabled");
        protected override void OnDestroyed() => Trace.Add($"{Name} destroyed");
    }
}
