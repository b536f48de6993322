using System.Numerics;
using System.Runtime.InteropServices;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Draws straight lines between rectangles of the interface, and follows them when they move.</summary>
public sealed class UILineLinker : MeshGraphic
{
    public Vector2 startAnchor = new(0.5f);
    public Vector2 endAnchor = new(0.5f);
    public Color startColor = Color.White;
    public Color endColor = Color.White;
    public LineGradientMode gradientMode;
    public float width = 1;

    /// <summary>Drawn instead of the one line between the two targets below.</summary>
    public LineLink[] links = [];

    /// <summary>Joins each link to the next.</summary>
    public bool isContiguous;

    private readonly List<(Edge Start, Edge End)> _segments = [];
    private readonly List<(Edge Start, Edge End)> _drawn = [];

    /// <summary>This object's own rectangle when not set.</summary>
    [Stored] public RectTransform? lineStartTarget { get; set; }

    [Stored] public RectTransform? lineEndTarget { get; set; }

    /// <summary>Adds the line as it runs now.</summary>
    public void Populate(GraphicMesh mesh)
    {
        Measure();
        for (var i = 0; i < _segments.Count; i++)
        {
            var (from, to) = gradientMode == LineGradientMode.PerSegment ? (0, 1) : (i / (float)_segments.Count, (i + 1f) / _segments.Count);
            if (i == 0 || !isContiguous)
                Add(_segments[i].Start, from);
            Add(_segments[i].End, to);
            var first = mesh.VertexCount - 4;
            mesh.AddTriangle(first, first + 1, first + 2);
            mesh.AddTriangle(first + 1, first + 3, first + 2);
        }

        void Add(Edge edge, float along)
        {
            var color = Color.Lerp(startColor, endColor, along);
            mesh.AddVertex(edge.Left, color);
            mesh.AddVertex(edge.Right, color);
        }
    }

    protected override void BuildMesh(GraphicMesh mesh) => Populate(mesh);

    protected override void OnLateFrame()
    {
        Measure();
        if (CollectionsMarshal.AsSpan(_segments).SequenceEqual(CollectionsMarshal.AsSpan(_drawn)))
            return;
        _drawn.Clear();
        _drawn.AddRange(_segments);
        Refresh();
    }

    private static Vector2 Direction(Vector2 way) => way == Vector2.Zero ? way : Vector2.Normalize(way);

    private void Measure()
    {
        _segments.Clear();
        if (!OrOwn(lineStartTarget).SceneObject.ActiveInHierarchy || !OrOwn(lineEndTarget).SceneObject.ActiveInHierarchy)
            return;
        if (links.Length == 0)
            AddSegment(new() { startTarget = lineStartTarget, endTarget = lineEndTarget, startAnchor = startAnchor, endAnchor = endAnchor });
        foreach (var link in links)
            AddSegment(link);
        for (var i = 0; isContiguous && i + 1 < _segments.Count; i++)
        {
            var joint = Join(_segments[i].End, _segments[i + 1].Start);
            (_segments[i], _segments[i + 1]) = ((_segments[i].Start, joint), (joint, _segments[i + 1].End));
        }
    }

    private void AddSegment(LineLink link)
    {
        var (start, end) = (PointOf(link.startTarget, link.startAnchor), PointOf(link.endTarget, link.endAnchor));
        var way = Direction(end - start);
        var side = new Vector2(-way.Y, way.X) * width / 2;
        _segments.Add((new(start + side, start - side), new(end + side, end - side)));
    }

    private Edge Join(Edge end, Edge start)
    {
        var middle = (end.Left + end.Right + start.Left + start.Right) / 4;
        return new(
            middle + Direction((end.Left + start.Left) / 2 - middle) * width / 2,
            middle + Direction((end.Right + start.Right) / 2 - middle) * width / 2);
    }

    private Vector2 PointOf(RectTransform? target, Vector2 anchor)
    {
        var rectangle = OrOwn(target);
        var local = Transform.InverseTransformPoint(rectangle.TransformPoint(new(rectangle.Rect.At(anchor), 0)));
        return new(local.X, local.Y);
    }

    private RectTransform OrOwn(RectTransform? target) => target.OrNothing() ?? RectTransform;

    /// <summary>The two vertices at one end of a segment.</summary>
    private readonly record struct Edge(Vector2 Left, Vector2 Right);
}
