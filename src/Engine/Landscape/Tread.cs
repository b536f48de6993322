namespace Thornmaw.Engine;

/// <summary>Something that walks: grass bends away from it, and water ripples around it.</summary>
public sealed class Tread : Behaviour
{
    private static readonly List<Tread> Walking = [];

    public static IReadOnlyList<Tread> All => Walking;

    [Stored] public float Radius { get; set; } = 0.8f;

    internal static void Reset() => Walking.Clear();

    protected override void OnEnabled() => Walking.Add(this);

    protected override void OnDisabled() => Walking.Remove(this);
}
