using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The track of a claw or jaw through the air: an arc around its object that runs ahead and closes up behind.</summary>
public sealed class SwipeArc : LineRenderer
{
    private const int Pieces = 12;

    /// <summary>Metres from the object.</summary>
    public float Radius = 1.6f;

    /// <summary>Degrees from straight ahead to the right.</summary>
    public float From = -70;

    public float To = 70;

    /// <summary>Seconds for which the arc is visible.</summary>
    public float Time = 0.24f;

    private double _start;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        _start = Clock.Now;
        Points.Clear();
    }

    protected override void OnLateFrame()
    {
        Points.Clear();
        var time = (float)(Clock.Now - _start) / Time;
        if (time >= 1)
            return;
        // The head is there after half of the time; the tail takes all of it.
        var (head, tail) = (1 - MathF.Pow(1 - MathF.Min(time * 2, 1), 2), time * time);
        for (var i = 0; i <= Pieces; i++)
        {
            var turn = float.DegreesToRadians(float.Lerp(From, To, float.Lerp(head, tail, i / (float)Pieces)));
            Points.Add(Transform.TransformPoint(new Vector3(MathF.Sin(turn), 0, MathF.Cos(turn)) * Radius));
        }
    }
}
