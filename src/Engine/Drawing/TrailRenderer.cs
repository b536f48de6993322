using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>A ribbon along the way that its object has taken.</summary>
public sealed class TrailRenderer : LineRenderer
{
    private readonly List<float> _ages = [];

    /// <summary>Seconds until a point of the trail is gone.</summary>
    [Stored] public float Time { get; set; } = 0.4f;

    [Stored] public float MinimumDistance { get; set; } = 0.08f;

    public bool Emitting { get; set; } = true;

    public void Clear()
    {
        Points.Clear();
        _ages.Clear();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Clear();
    }

    // The newest point comes first and moves with the object.
    protected override void OnLateFrame()
    {
        for (var i = 0; i < _ages.Count; i++)
            _ages[i] += Clock.FrameTime;
        while (_ages.Count > 0 && _ages[^1] > Time)
        {
            _ages.RemoveAt(_ages.Count - 1);
            Points.RemoveAt(Points.Count - 1);
        }
        if (!Emitting)
            return;
        var place = Transform.Position;
        if (Points.Count < 2 || Vector3.Distance(place, Points[1]) >= MinimumDistance)
        {
            Points.Insert(0, place);
            _ages.Insert(0, 0);
        }
        else
            (Points[0], _ages[0]) = (place, 0);
    }
}
