using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Lifts its object just above a floor, and notices when something else has brought it down.</summary>
public sealed class LandOnFloor : Behaviour
{
    private const float Lift = 0.01f;

    /// <summary>An object that stands on the floor.</summary>
    public Transform _parent = null!;

    private Vector3 _startPos;
    private bool _isFalling;

    protected override void OnEnabled()
    {
        (_startPos, _isFalling) = (_parent.Position, true);
        Transform.Position = _startPos + Vector3.UnitY * Lift;
        Log.Information("Start");
    }

    protected override void OnFrame()
    {
        if (!_isFalling || Transform.Position.Y > _startPos.Y)
            return;
        _isFalling = false;
        Log.Information("Done.");
    }
}
