using System.Runtime.InteropServices;

namespace Thornmaw.Lockstep.Tests.Physics;

/// <summary>A scene with its memory, for tests. Entities are numbers: the slot + 1, so that 0 is nobody.</summary>
internal sealed unsafe class PhysicsWorld : IContactListener<int>, IDisposable
{
    public const int Hero = 0, Shot = 1, Wall = 2, Brush = 3;

    private readonly Memory* _memory = (Memory*)NativeMemory.AllocZeroed((nuint)sizeof(Memory));
    private int _next;

    public PhysicsWorld(params StaticCollider[] walls)
    {
        _memory->Settings = PhysicsSettings.Default;
        foreach (var (a, b) in new[] { (Hero, Hero), (Hero, Shot), (Hero, Wall), (Shot, Wall) })
            _memory->Settings.SetMeeting(a, b, true);
        Scene = new(new(walls), &_memory->Settings, &_memory->Contacts);
    }

    public PhysicsScene<int> Scene { get; }
    public List<string> Contacts { get; } = [];
    public Action<int, int>? OnContact { get; set; }

    public DynamicBody* Body(int entity) => (DynamicBody*)&_memory->Bodies + (entity - 1);
    public Transform2D* At(int entity) => (Transform2D*)&_memory->Transforms + (entity - 1);

    public int AddHero(FP x, FP y, FP radius, bool dynamic = true)
    {
        var entity = Add(x, y, Hero);
        if (dynamic)
            Body(entity)->InitDynamic(ShapeConfig.Circle(radius), 1);
        else
            Body(entity)->InitKinematic(ShapeConfig.Circle(radius));
        return entity;
    }

    public int AddShot(FP x, FP y, FP radius)
    {
        var entity = Add(x, y, Shot);
        Body(entity)->InitKinematic(ShapeConfig.Circle(radius));
        Body(entity)->IsTrigger = true;
        return entity;
    }

    public void Step(int ticks = 1)
    {
        for (var i = 0; i < ticks; i++)
            Scene.Step((FP)1 / 60, this);
    }

    public string Take()
    {
        var taken = string.Join(" ", Contacts);
        Contacts.Clear();
        return taken;
    }

    public static StaticCollider Block(FP x, FP y, FP width, FP depth, FP rotation = default, int layer = Wall) =>
        new() { Layer = layer, Shape = ShapeConfig.Box(width, depth), Position = new(x, y), Rotation = rotation, Name = $"{x},{y}" };

    void IContactListener<int>.OnTriggerDynamic(int a, int b)
    {
        Contacts.Add($"{a}-{b}");
        OnContact?.Invoke(a, b);
    }

    void IContactListener<int>.OnTriggerStatic(int entity, StaticCollider collider) =>
        Contacts.Add($"{entity}-[{collider.Name}]");

    public void Dispose() => NativeMemory.Free(_memory);

    private int Add(FP x, FP y, int layer)
    {
        var entity = ++_next;
        At(entity)->Position = new(x, y);
        Body(entity)->Layer = layer;
        Scene.Add(entity - 1, entity, At(entity), Body(entity));
        return entity;
    }

    private struct Memory
    {
        public PhysicsSettings Settings;
        public PhysicsContacts Contacts;
        public Many<Transform2D> Transforms;
        public Many<DynamicBody> Bodies;
    }

    [System.Runtime.CompilerServices.InlineArray(PhysicsScene<int>.Capacity)]
    private struct Many<T>
    {
        private T _item;
    }
}
