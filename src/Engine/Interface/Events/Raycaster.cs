using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Finds what lies under a pointer.</summary>
public abstract class Raycaster : Behaviour
{
    private static readonly List<Raycaster> Open = [];

    internal static IReadOnlyList<Raycaster> All => Open;

    /// <summary>The camera whose picture the pointer moves over, if any.</summary>
    public virtual Camera? EventCamera => null;

    /// <summary>Adds everything under a point of the screen, the nearest first.</summary>
    public abstract void Raycast(Vector2 screen, List<RaycastResult> hits);

    protected override void OnEnabled() => Open.Add(this);

    protected override void OnDisabled() => Open.Remove(this);
}
