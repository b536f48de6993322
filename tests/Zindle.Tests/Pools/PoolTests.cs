using Thornmaw.Engine;
using Thornmaw.Engine.Tests;
using Thornmaw.Utilities;
using Xunit;

namespace Thornmaw.Zindle.Tests.Pools;

public sealed class PoolTests : EngineTest
{
    private readonly SceneObject _template;
    private readonly Transform _parent;

    public PoolTests()
    {
        _template = new SceneObject("template", null, active: false);
        _parent = new SceneObject("parent").Transform;
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void OneInstanceIsEnoughWhenEachIsGivenBack(bool hasPoolable)
    {
        if (hasPoolable)
            _template.AddComponent<Shown>();
        for (var i = 0; i < 1000; i++)
        {
            var instance = _template.SpawnPoolInstance(_parent, activate: true);
            Assert.True(PoolController.IsActive(instance) && instance.ActiveInHierarchy);
            instance.DespawnPoolInstance();
            Assert.False(PoolController.IsActive(instance) || instance.ActiveInHierarchy);
        }
        Assert.Single(_parent.Children);
    }

    [Fact]
    public void InstancesInUseAreNotLentTwice()
    {
        var first = _template.SpawnPoolInstance(_parent);
        Assert.Same(first, _template.SpawnPoolInstance(_parent));
        PoolController.Activate(first);
        var second = _template.SpawnPoolInstance(_parent, activate: true);
        Assert.NotSame(first, second);

        first.Destroy();
        PoolController.DespawnInstance(second);
        Assert.Same(second, _template.SpawnPoolInstance());
        Assert.Null(second.Transform.Parent);
    }

    [Fact]
    public void APoolableUnderAHiddenParentIsToldToo()
    {
        _template.AddComponent<Shown>();
        var child = new SceneObject("child", _template.Transform).AddComponent<Shown>();
        var instance = _template.SpawnPoolInstance<Shown>(_parent, activate: true)!;
        var childInstance = instance.Transform.Find("child")!.GetComponent<Shown>()!;
        childInstance.Activate();
        _parent.SceneObject.SetActive(false);

        PoolController.DespawnInstance(instance);

        Assert.False(instance.IsActive);
        Assert.True(childInstance.IsActive);
        Assert.Same(instance, PoolController.SpawnInstance(_template.GetComponent<Shown>()!, _parent));
        Assert.False(child.IsActive);
    }

    [Fact]
    public void AListIsGivenBackEvenAfterAFailure()
    {
        List<PoolTests>? lent = null;
        Assert.Throws<InvalidOperationException>(() => ListPool<PoolTests>.UsingList(list =>
        {
            lent = list;
            list.Add(this);
            Assert.NotSame(list, ListPool<PoolTests>.GetList());
            throw new InvalidOperationException();
        }));
        Assert.Same(lent, ListPool<PoolTests>.GetList(50));
        Assert.Empty(lent!);
        Assert.True(lent!.Capacity >= 50);
    }

    [Fact]
    public void ThePlainPoolReturnsTheOldestFirst()
    {
        _template.SetActive(true);
        var (first, second) = (_template.GetOrCreate(), _template.GetOrCreate());
        first.Pool();
        second.Pool();
        _template.Pool();
        Assert.False(first.ActiveSelf);
        Assert.Same(first, _template.GetOrCreate());
        Assert.True(first.ActiveSelf);
        SceneObjectEditorExtension.ClearAllPools();
        Assert.NotSame(second, _template.GetOrCreate());
    }

    private sealed class Shown : Behaviour, IPoolable
    {
        public bool IsActive { get; private set; }

        public void Activate()
        {
            IsActive = true;
            SceneObject.SetActive(true);
        }

        public void Deactivate()
        {
            IsActive = false;
            SceneObject.SetActive(false);
        }
    }
}
