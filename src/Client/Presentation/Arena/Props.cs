using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Places the things that make up an arena. The same map looks the same in every match.</summary>
internal sealed class Props(Transform parent, ArenaPlan plan, GroundMap ground)
{
    // Thickness of the outlines; a hero's is 1. The thinner lines of the land and its plants let the heroes stand out.
    private const float Ink = 0.7f;
    private const float PlantInk = 0.3f;
    private const float PlantHeight = 1.3f;

    private readonly Random _random = new(7);
    private readonly Dictionary<(string Body, Team Team), Material> _materials = [];

    public float Next(float from, float to) => from + _random.NextSingle() * (to - from);

    public string Pick(params ReadOnlySpan<string> bodies) => bodies[_random.Next(bodies.Length)];

    /// <param name="turn">Degrees, clockwise as seen from above.</param>
    public SceneObject Put(string body, Vector2 place, float turn, Vector3 size, Team? team = null)
    {
        var prop = new SceneObject(body, parent, active: false);
        prop.Transform.LocalPosition = new(place.X, 0, place.Y);
        prop.Transform.LocalRotation = Rotations.Euler(0, turn, 0);
        prop.Transform.LocalScale = size;
        var surface = prop.AddComponent<MeshRenderer>();
        surface.Show(Bodies.Load(body));
        // One material for all of a kind: hundreds of ferns need no more than one of them.
        if (!_materials.TryGetValue((body, team ?? Team.None), out var material))
            _materials[(body, team ?? Team.None)] = material = new Material(surface.Material) { Ink = surface.Mesh!.Highest.Y < PlantHeight ? PlantInk : Ink };
        surface.SharedMaterial = material;
        if (team is { } owner)
            prop.AddComponent<OwnedLand>().Team = owner;
        prop.SetActive(true);
        return prop;
    }

    public SceneObject Put(string body, Vector2 place, float turn, float size = 1, Team? team = null) => Put(body, place, turn, new Vector3(size), team);

    /// <summary>Metres to the water's edge; negative in the water.</summary>
    public float ToWater(Vector2 place) => ground.DistanceTo(GroundKind.Water, place);

    public bool IsOnPath(Vector2 place) => ground.DistanceTo(GroundKind.Path, place) < 0.5f;

    /// <summary>Whether small things may grow there: off the paths, out of the water, and not inside a rock.</summary>
    public bool IsMeadow(Vector2 place, float room) =>
        ground.DistanceTo(GroundKind.Path, place) > room
        && ground.DistanceTo(GroundKind.Paving, place) > room
        && ground.DistanceTo(GroundKind.Water, place) > room
        && plan.DistanceToWalls(place) > room * 0.5f
        && plan.Brush.TrueForAll(brush => brush.DistanceTo(place) > 0.3f);
}
