using System.Runtime.InteropServices;
using BenchmarkDotNet.Attributes;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Benchmarks;

/// <summary>A thousand queries on a full battlefield: 128 bodies and 60 walls.</summary>
public unsafe class PhysicsBenchmarks : IContactListener<int>
{
    private const int Bodies = 128;
    private const int Layers = 8;

    private readonly PhysicsScene<int> _scene;
    private readonly FPVector2[] _places = new FPVector2[1001];

    public PhysicsBenchmarks()
    {
        var random = RngSession.FromSeed(3);
        var walls = new StaticCollider[60];
        for (var i = 0; i < walls.Length; i++)
            walls[i] = new() { Layer = Layers, Position = Place(), Rotation = random.Next(0, 3), Shape = ShapeConfig.Box(random.Next(2, 8), 2) };

        // The bodies lie as far apart in memory as in a match's frame.
        var stride = sizeof(Character);
        var memory = (byte*)NativeMemory.AllocZeroed((nuint)((Bodies + 17) * stride));
        var settings = (PhysicsSettings*)memory;
        *settings = PhysicsSettings.Default;
        for (var a = 0; a <= Layers; a++)
        {
            for (var b = 0; b <= Layers; b++)
                settings->SetMeeting(a, b, true);
        }
        _scene = new(new(walls), settings, (PhysicsContacts*)(memory + stride));
        for (var i = 0; i < Bodies; i++)
        {
            var transform = (Transform2D*)(memory + (i + 16) * stride);
            var body = (DynamicBody*)(transform + 1);
            transform->Position = Place();
            body->InitDynamic(ShapeConfig.Circle(1), 1);
            body->Layer = i % Layers;
            _scene.Add(i, i, transform, body);
        }
        for (var i = 0; i < _places.Length; i++)
            _places[i] = Place();

        FPVector2 Place() => new(random.Next(-50, 50), random.Next(-25, 25));
    }

    /// <summary>Half the queries look for walls and one kind of body, as sight does; the others for all bodies nearby.</summary>
    [Benchmark]
    public int ThousandQueries()
    {
        var found = 0;
        for (var i = 0; i < 1000; i++)
        {
            var near = _places[i] + (_places[i + 1] - _places[i]) / 4;
            using var hits = (i % 4) switch
            {
                0 or 1 => _scene.Linecast(_places[i], near, 1 << Layers | 1),
                2 => _scene.OverlapCircle(_places[i], 5, -1),
                _ => _scene.Linecast(_places[i], near, -1),
            };
            found += hits.Count;
        }
        return found;
    }

    [Benchmark]
    public void Step() => _scene.Step(FP.One / 60, this);

    void IContactListener<int>.OnTriggerDynamic(int entityA, int entityB) { }

    void IContactListener<int>.OnTriggerStatic(int entity, StaticCollider collider) { }
}
