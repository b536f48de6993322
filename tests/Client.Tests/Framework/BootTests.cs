using Corvane.Bloomet;
using Corvane.Bloomet.Context;
using Thornmaw.Engine;
using Thornmaw.Engine.Tests;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;
using Vexil.extensions.signal;
using Xunit;

namespace Thornmaw.Client.Tests.Framework;

public sealed class BootTests : EngineTest
{
    private static readonly List<string> Steps = [];
    private static Promise? _hold;

    public BootTests()
    {
        Steps.Clear();
        _hold = null;
    }

    [Fact]
    public void PluginsLoadStepByStepBeforeAnythingInTheScene()
    {
        _hold = new Promise();
        var early = Item("early", null);
        var root = Root(
            Add<TracedPlugin>("A"), Add<TracedPlugin>("B", hold: true), Add<TracedPlugin>("off", enabled: false), Add<TracedPlugin>("C"));
        root.SetActive(true);
        Assert.Equal(["Preload A", "Preload B", "Preload C", "Load A", "Load B"], Steps);
        Assert.True(Bloomet.Loaded.IsPending);
        _hold.Resolve();
        Assert.Equal(["Load C", "Loaded A", "Loaded B", "Loaded C", "Preload early", "Load early", "Loaded early"], Steps[5..]);
        Assert.Equal(PromiseState.Resolved, Bloomet.Loaded.State);
        Assert.Same(root, Bloomet.Instance!.SceneObject);

        // A second root has no effect, and neither has asking again.
        Steps.Clear();
        Root(Add<TracedPlugin>("late")).SetActive(true);
        Assert.Same(Bloomet.Loaded, Bloomet.LoadFrom(null));
        early.SetActive(false);
        early.SetActive(true);
        Assert.Empty(Steps);
    }

    [Theory]
    [InlineData(HierarchyLoadingStrategy.Sequence, "Load parent, Load X")]
    [InlineData(HierarchyLoadingStrategy.Parallel, "Load parent, Load X, Load gone, Load Y")]
    public void ChildrenLoadAfterTheirParent(HierarchyLoadingStrategy strategy, string expected)
    {
        Root().SetActive(true);
        _hold = new Promise();
        var parent = new SceneObject("parent", null, active: false);
        parent.AddComponent<TracedItem>().ChildrenLoadingStrategy = strategy;
        Item("X", parent.Transform).GetComponent<TracedItem>()!.Hold = true;
        var gone = Item("gone", parent.Transform);
        Item("Y", parent.Transform);
        parent.SetActive(true);
        if (strategy == HierarchyLoadingStrategy.Sequence)
            gone.Destroy();
        Assert.Equal(expected, string.Join(", ", Steps.Where(step => step.StartsWith("Load ", StringComparison.Ordinal))));
        _hold.Resolve();
        Assert.Contains("Loaded Y", Steps);
        Assert.Equal(strategy == HierarchyLoadingStrategy.Parallel, Steps.Contains("Loaded gone"));
    }

    [Fact]
    public void AFailedPluginStopsTheBootAndIsLogged()
    {
        _hold = Promise.Rejected(new InvalidOperationException("no account"));
        Root(Add<TracedPlugin>("A", hold: true), Add<TracedPlugin>("B")).SetActive(true);
        Assert.Equal(["Preload A", "Preload B", "Load A"], Steps);
        Assert.True(Bloomet.Loaded.IsPending);
        Assert.Contains("no account", Assert.Single(Errors));
        Errors.Clear();
    }

    [Fact]
    public void ContextsRunTheirPhasesPluginByPlugin()
    {
        BootMainContext(Add<TracedContextPlugin>("A"), Add<TracedContextPlugin>("off", enabled: false), Add<TracedContextPlugin>("B"));
        string[] phases = ["Context", "Before", "Instantiate", "Bind", "After", "Prelaunch", "Launch"];
        Assert.Equal(phases.SelectMany(phase => new[] { $"{phase} A", $"{phase} B" }), Steps);

        Steps.Clear();
        var outer = Context("outer");
        Add<TracedContextPlugin>("C")(outer.Transform);
        var inner = Context("inner", outer.Transform);
        Add<TracedContextPlugin>("D")(inner.Transform);
        outer.SetActive(true);
        Assert.Equal(phases.Select(phase => $"{phase} C").Concat(phases.Select(phase => $"{phase} D")), Steps);
        var service = outer.GetComponent<ChildContext>()!.Context as StandardContext;
        Assert.Same(this, service!.InjectionBinder.GetInstance<BootTests>());

        Steps.Clear();
        outer.Destroy();
        Assert.Equal(["Unbind D", "Unbind C"], Steps);
    }

    [Fact]
    public void ViewsGetTheirMediatorsWhenTheContextIsReady()
    {
        _hold = new Promise();
        BootMainContext();
        var context = Context("context");
        Add<TracedContextPlugin>("slow", hold: true)(context.Transform);
        var screen = new SceneObject("screen", context.Transform);
        var view = screen.AddComponent<Screen>();
        context.SetActive(true);
        Assert.Null(screen.GetComponent<ScreenMediator>());
        _hold.Resolve();
        Assert.Equal(["injected", "PreRegister", "OnRegister", "OnEnabled"], Mediated());
        var mediator = screen.GetComponent<ScreenMediator>()!;
        Assert.Same(view, mediator.Screen);
        Assert.Same(context, mediator.contextView);

        Steps.Clear();
        mediator.Changed!.Dispatch(3);
        screen.SetActive(false);
        screen.SetActive(true);
        // Adding the view once more only enables it again.
        view.ParentContextView!.Context!.AddView(view);
        screen.Destroy();
        mediator.Changed.Dispatch(4);
        Assert.Equal(["heard 3", "OnDisabled", "OnEnabled", "injected", "OnEnabled", "OnDisabled", "OnRemove", "OnDestroyMediator"], Mediated());

        static IEnumerable<string> Mediated() => Steps.Where(step => !step.Contains("slow"));
    }

    [Fact]
    public void AViewThatIsGoneBeforeItCouldLoadIsNeverMediated()
    {
        _hold = new Promise();
        BootMainContext(Add<TracedContextPlugin>("slow", hold: true));
        var lost = new SceneObject("lost");
        lost.AddComponent<Screen>();
        lost.Destroy();
        var kept = new SceneObject("kept");
        kept.AddComponent<Screen>();
        _hold.Resolve();
        Assert.Single(Steps, "OnRegister");
    }

    [Fact]
    public void SignalsAllowTheirListenersToComeAndGoMeanwhile()
    {
        var signal = new Signal<int>();
        signal.AddListener(Keep);
        signal.AddListener(Keep);
        signal.AddOnce(Once);
        signal.Dispatch(1);
        signal.Dispatch(2);
        Assert.Equal(["keep 1", "once 1", "keep 2"], Steps);
        signal.RemoveAllListeners();
        signal.Dispatch(3);
        Assert.Equal(3, Steps.Count);

        void Keep(int value)
        {
            Steps.Add($"keep {value}");
            if (value == 1)
                signal.AddListener(static _ => { });
        }

        void Once(int value)
        {
            Steps.Add($"once {value}");
            signal.AddOnce(Once);
        }
    }

    private void BootMainContext(params Action<Transform>[] plugins)
    {
        var root = Root();
        var context = new SceneObject("Context", root.Transform);
        context.AddComponent<BloometContextPlugin>();
        foreach (var plugin in plugins)
            plugin(context.Transform);
        Add<SharingPlugin>("sharing")(context.Transform);
        context.GetComponentInChildren<SharingPlugin>(true)!.Value = this;
        root.SetActive(true);
    }

    private static SceneObject Context(string name, Transform? parent = null)
    {
        var context = new SceneObject(name, parent, active: parent is not null);
        context.AddComponent<ChildContext>();
        return context;
    }

    private static SceneObject Root(params Action<Transform>[] plugins)
    {
        var root = new SceneObject("Boot", null, active: false);
        root.AddComponent<Bloomet>();
        foreach (var plugin in plugins)
            plugin(root.Transform);
        return root;
    }

    private static Action<Transform> Add<T>(string name, bool enabled = true, bool hold = false) where T : Behaviour, ITraced, new() => parent =>
    {
        var plugin = new SceneObject(name, parent).AddComponent<T>();
        (plugin.IsOn, plugin.Hold) = (enabled, hold);
    };

    private static SceneObject Item(string name, Transform? parent)
    {
        var item = new SceneObject(name, parent);
        item.AddComponent<TracedItem>();
        return item;
    }

    private interface ITraced
    {
        bool IsOn { set; }

        bool Hold { set; }
    }

    private sealed class TracedPlugin : BloometPlugin, ITraced
    {
        public bool IsOn { set => PluginEnabled = value; }

        public bool Hold { get; set; }

        public override void Preload() => Steps.Add($"Preload {Name}");

        public override Promise Load()
        {
            Steps.Add($"Load {Name}");
            return Hold ? _hold! : base.Load();
        }

        public override void Loaded() => Steps.Add($"Loaded {Name}");
    }

    private sealed class TracedItem : LoadableHierarchyItem
    {
        public bool Hold { get; set; }

        public override void Preload() => Steps.Add($"Preload {Name}");

        public override Promise Load()
        {
            Steps.Add($"Load {Name}");
            return Hold ? _hold! : base.Load();
        }

        public override void Loaded()
        {
            Steps.Add($"Loaded {Name}");
            base.Loaded();
        }
    }

    private class TracedContextPlugin : ContextPlugin, ITraced
    {
        public bool IsOn { get; set; } = true;

        public bool Hold { get; set; }

        public override bool PluginEnabled => IsOn;

        public override Promise BindContextComponents(StandardContext context) => Trace("Context");

        public override Promise BeforeInstantiateCoreComponents(StandardContext context) => Trace("Before");

        public override Promise InstantiateContextComponents(StandardContext context) => Trace("Instantiate");

        public override Promise BindComponents(StandardContext context)
        {
            context.CommandBinder.Bind<ChangedSignal>();
            if (Name == "slow")
                context.MediationBinder!.Bind<Screen>().To<ScreenMediator>();
            Trace("Bind");
            return Hold ? _hold! : base.BindComponents(context);
        }

        public override Promise AfterBind(StandardContext context) => Trace("After");

        public override Promise Prelaunch(StandardContext context) => Trace("Prelaunch");

        public override void Launch(StandardContext context) => Trace("Launch");

        public override void UnbindComponents(StandardContext context) => Trace("Unbind");

        private Promise Trace(string phase)
        {
            Steps.Add($"{phase} {Name}");
            return PromiseHelper.Resolved;
        }
    }

    private sealed class SharingPlugin : ContextPlugin, ITraced
    {
        public BootTests? Value { get; set; }

        public bool IsOn { get; set; }

        public bool Hold { get; set; }

        public override Promise BindComponents(StandardContext context)
        {
            context.InjectionBinder.Bind<BootTests>().ToValue(Value).WithNoInjection().CrossContext();
            return base.BindComponents(context);
        }

        public override void UnbindComponents(StandardContext context) => context.InjectionBinder.Unbind<BootTests>();
    }

    private sealed class ChangedSignal : Signal<int>;

    private sealed class Screen : View
    {
        protected override void OnInjected() => Steps.Add("injected");
    }

    private sealed class ScreenMediator : Mediator
    {
        [Inject] public Screen? Screen { get; set; }

        [Inject] public ChangedSignal? Changed { get; set; }

        protected override void PreRegister() => Steps.Add("PreRegister");

        protected override void OnRegister() => Steps.Add("OnRegister");

        protected override void OnEnabled() => Steps.Add("OnEnabled");

        protected override void OnDisabled() => Steps.Add("OnDisabled");

        protected override void OnRemove() => Steps.Add("OnRemove");

        protected override void OnDestroyMediator() => Steps.Add("OnDestroyMediator");

        [ListensTo(typeof(ChangedSignal))]
        private void Hear(int value) => Steps.Add($"heard {value}");
    }
}
