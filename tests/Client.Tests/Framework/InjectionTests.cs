using Vexil.extensions.injector;
using Vexil.framework;
using Xunit;

namespace Thornmaw.Client.Tests.Framework;

public sealed class InjectionTests
{
    private readonly CrossContextInjectionBinder _binder = new() { CrossContextBinder = new InjectionBinder() };

    [Fact]
    public void EachKindOfBindingIsMadeAndFilledAsOftenAsItShould()
    {
        _binder.Bind<Blade>().To<Blade>();
        _binder.Bind<IForge>().To<Forge>().ToSingleton();
        var given = new Anvil();
        _binder.Bind<Anvil>().ToValue(given);

        Assert.NotSame(_binder.GetInstance<Blade>(), _binder.GetInstance<Blade>());
        var forge = (Forge)_binder.GetInstance<IForge>();
        Assert.Same(forge, _binder.GetInstance<IForge>());
        Assert.Equal(["tools", "fire"], forge.Trace);
        Assert.Same(given, forge.Anvil);
        Assert.Same(given, _binder.GetInstance<Anvil>());
        Assert.Equal(1, given.Fillings);
    }

    [Fact]
    public void ContextsShareWhatIsMeantForAllAndPreferTheirOwn()
    {
        var scene = new CrossContextInjectionBinder { CrossContextBinder = _binder.CrossContextBinder };
        _binder.Bind<Anvil>().ToValue(new Anvil()).CrossContext();
        Assert.Same(_binder.GetInstance<Anvil>(), scene.GetInstance<Anvil>());

        // A scene that lets go of a type must not take the shared one from the others.
        scene.Unbind<Anvil>();
        Assert.NotNull(_binder.GetInstance<Anvil>());

        var own = new Anvil();
        scene.Bind<Anvil>().ToValue(own);
        Assert.Same(own, scene.GetInstance<Anvil>());
        Assert.NotSame(own, _binder.GetInstance<Anvil>());
        _binder.Unbind<Anvil>();
        Assert.Null(_binder.GetBinding<Anvil>());
    }

    [Fact]
    public void ASharedServiceIsFilledByTheContextThatAsksFirst()
    {
        var scene = new CrossContextInjectionBinder { CrossContextBinder = _binder.CrossContextBinder };
        _binder.Bind<IForge>().To<Forge>().ToSingleton().CrossContext();
        var local = new Anvil();
        scene.Bind<Anvil>().ToValue(local);
        scene.Bind<Blade>().To<Blade>();
        Assert.Same(local, ((Forge)scene.GetInstance<IForge>()).Anvil);
        Assert.Same(local, ((Forge)_binder.GetInstance<IForge>()).Anvil);
    }

    [Fact]
    public void NamesWeaknessAndTargetsDecideBetweenBindings()
    {
        var (plain, named, weak, special) = (new Anvil(), new Anvil(), new Anvil(), new Anvil());
        _binder.Bind<Anvil>().Weak().ToValue(weak);
        _binder.Bind<Anvil>().ToValue(plain);
        _binder.Bind<Anvil>().Weak().ToValue(weak);
        _binder.Bind<Anvil>().ToValue(named).ToName("big");
        Assert.Same(plain, _binder.GetInstance<Anvil>());
        Assert.Same(named, _binder.GetInstance<Anvil>("big"));

        _binder.Bind<Blade>().To<Blade>();
        _binder.Bind<Anvil>().ToName("for forges").ToValue(special).SupplyTo<Forge>();
        Assert.Same(special, ((Forge)_binder.Injector.Inject(new Forge())).Anvil);
        _binder.Unsupply<Anvil, Forge>();
        Assert.Same(plain, ((Forge)_binder.Injector.Inject(new Forge())).Anvil);
    }

    [Fact]
    public void ContradictionsStopTheBinderUntilTheyAreResolved()
    {
        _binder.Bind<Blade>().To<Blade>();
        _binder.Bind<Anvil>().To<Anvil>();
        var second = _binder.Bind<Anvil>().To<Anvil>();
        var conflict = Assert.Throws<BinderException>(() => _binder.GetInstance<Blade>());
        Assert.Equal(BinderExceptionType.CONFLICT_IN_BINDER, conflict.Type);
        Assert.EndsWith($"Conflicts: {typeof(Anvil)}", conflict.Message);
        second.ToName("other");
        Assert.NotSame(_binder.GetInstance<Anvil>(), _binder.GetInstance<Anvil>("other"));
    }

    [Fact]
    public void FailuresSayWhatIsMissing()
    {
        var missing = Assert.Throws<InjectionException>(() => _binder.GetInstance<Anvil>("big"));
        Assert.Equal($"InjectionBinder has no binding for:\n\tkey: {typeof(Anvil)}\nname: big", missing.Message);

        _binder.Bind<IForge>().To<Forge>().ToSingleton();
        var inside = Assert.Throws<InjectionException>(() => _binder.GetInstance<IForge>());
        Assert.StartsWith("Attempt to Instantiate a null binding\n\t\ttarget property: Anvil\n\t\ttarget: ", inside.Message);

        // Objects that are finished on the way must not reset the search for circular dependencies.
        _binder.Bind<Anvil>().To<Anvil>();
        _binder.Bind<Chicken>().To<Chicken>();
        _binder.Bind<Egg>().To<Egg>();
        Assert.Equal(InjectionExceptionType.CIRCULAR_DEPENDENCY, Assert.Throws<InjectionException>(() => _binder.GetInstance<Chicken>()).Type);

        Assert.Equal(InjectionExceptionType.ILLEGAL_BINDING_VALUE,
            Assert.Throws<InjectionException>(() => _binder.Bind<IForge>().ToValue(new Anvil())).Type);
        _binder.Bind<Faulty>().To<Faulty>();
        Assert.Equal("no coal", Assert.Throws<NotSupportedException>(() => _binder.GetInstance<Faulty>()).Message);
        Assert.Equal(ReflectionExceptionType.CANNOT_INJECT_INTO_NONPUBLIC_SETTER,
            Assert.Throws<ReflectionException>(() => _binder.Injector.Inject(new Closed())).Type);
    }

    private interface IForge;

    private class Anvil
    {
        public int Fillings { get; private set; }

        [PostConstruct]
        public void Count() => Fillings++;
    }

    private sealed class Blade;

    private abstract class Workshop
    {
        public List<string> Trace { get; } = [];

        [Inject] public Anvil Anvil { get; set; } = null!;

        [PostConstruct(2)]
        protected virtual void LightFire() => Trace.Add("wrong");
    }

    private sealed class Forge : Workshop, IForge
    {
        [PostConstruct(1)]
        private void LayOutTools() => Trace.Add("tools");

        protected override void LightFire() => Trace.Add("fire");
    }

    private sealed class Chicken
    {
        [Inject] public Anvil? Perch { get; set; }
        [Inject] public Egg? Egg { get; set; }
    }

    private sealed class Egg
    {
        [Inject] public Chicken? Chicken { get; set; }
    }

    private sealed class Faulty
    {
        public Faulty() => throw new NotSupportedException("no coal");
    }

    private sealed class Closed
    {
        [Inject] public Blade? Blade { get; private set; }
    }
}
