using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Pathing;

/// <summary>Marks the nodes of the search on its object on the ground, and those of the last path in gold.</summary>
public sealed class PathDrawing : Behaviour
{
    private readonly Dictionary<string, Projector> _marks = [];

    private PathingNodeManager Search => GetComponent<PathingNodeManager>()!;

    protected override void OnFirstFrame()
    {
        foreach (var node in Search.Nodes)
        {
            var mark = _marks[node.id] = new SceneObject(node.id, Transform).AddComponent<Projector>();
            (mark.Transform.Position, mark.Mark, mark.Size) = (node.Position, GroundMark.Disc, new Vector2(2));
        }
    }

    protected override void OnFrame()
    {
        foreach (var node in Search.Nodes)
            _marks[node.id].Color = node.isCenterBossArea ? new(0.7f, 0.3f, 1) : Color.White;
        foreach (var node in Search.TestPath)
            _marks[node.id].Color = new(1, 0.7f, 0);
    }
}
