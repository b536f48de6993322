using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// The soft dark veil over what one faction does not see. It only paints: what is hidden is decided elsewhere.
/// </summary>
public static class FogOfWar
{
    private const int PointsPerMetre = 2;
    private const float SoftEdge = 3;

    private static readonly List<FogRevealer> Revealers = [];
    private static float[] _seen = [];

    /// <summary>While off, nothing is revealed and nothing changes.</summary>
    public static bool Enabled { get; set; } = true;

    /// <summary>The faction whose vision is drawn; 0 sees everything.</summary>
    public static int ShownFaction { get; private set; }

    /// <summary>How well each place is seen, over the area of the ground: 0 dark, 255 clear.</summary>
    public static Texture? Map { get; private set; }

    /// <summary>Width and depth that the map covers, around the world's middle.</summary>
    public static Vector2 Area { get; private set; }

    /// <summary>The fog is to be drawn.</summary>
    public static bool IsVisible => Enabled && ShownFaction != 0 && Map is not null;

    /// <summary>The buffers were cleared.</summary>
    public static event Action? Cleared;

    public static void ShowTeam(int faction)
    {
        if (ShownFaction == faction)
            return;
        ShownFaction = faction;
        ClearBuffer();
    }

    /// <summary>Forgets at once what was seen a moment ago, instead of letting it fade.</summary>
    public static void ClearBuffer()
    {
        Array.Clear(_seen);
        Cleared?.Invoke();
    }

    /// <summary>How well the shown faction sees a place, 0 to 1.</summary>
    public static float SightAt(Vector3 place)
    {
        if (!IsVisible)
            return 1;
        var x = Math.Clamp((int)((place.X / Area.X + 0.5f) * Map!.Width), 0, Map.Width - 1);
        var y = Math.Clamp((int)((place.Z / Area.Y + 0.5f) * Map.Height), 0, Map.Height - 1);
        return _seen[y * Map.Width + x];
    }

    internal static void Register(FogRevealer revealer)
    {
        if (!Revealers.Contains(revealer))
            Revealers.Add(revealer);
    }

    internal static void Unregister(FogRevealer revealer) => Revealers.Remove(revealer);

    internal static void Reset()
    {
        Revealers.Clear();
        (Enabled, ShownFaction, Map, Area, _seen, Cleared) = (true, 0, null, default, [], null);
    }

    internal static void Step(float seconds)
    {
        if (!Enabled || ShownFaction == 0 || Ground.Current is not { } ground)
            return;
        if (Map is null || Area != ground.Size)
            Open(ground.Size);
        // Sight opens quickly and closes slowly: a flicker at the edge would draw the eye.
        var (fade, open) = (seconds * 1.4f, MathF.Min(1, seconds * 9));
        for (var i = 0; i < _seen.Length; i++)
            _seen[i] = MathF.Max(0, _seen[i] - fade);
        for (var i = Revealers.Count - 1; i >= 0; i--)
        {
            if (!Revealers[i].Followed.IsAlive())
                Revealers.RemoveAt(i);
            else if (Revealers[i].Faction == ShownFaction)
                Reveal(Revealers[i], fade, open);
        }
        var pixels = Map!.Pixels;
        for (var i = 0; i < _seen.Length; i++)
            pixels[i * 4] = (byte)(_seen[i] * 255);
        Map.Changed();
    }

    private static void Open(Vector2 area)
    {
        Area = area;
        var (width, height) = ((int)(area.X * PointsPerMetre), (int)(area.Y * PointsPerMetre));
        _seen = new float[width * height];
        Map = new Texture(width, height, new byte[width * height * 4]) { Name = "Fog" };
    }

    private static void Reveal(FogRevealer revealer, float faded, float open)
    {
        var place = revealer.Followed.Transform.Position;
        var range = (revealer.VisionRange + revealer.UpVision) * PointsPerMetre;
        var soft = MathF.Min(SoftEdge * PointsPerMetre, range);
        var (centreX, centreY) = ((place.X / Area.X + 0.5f) * Map!.Width, (place.Z / Area.Y + 0.5f) * Map.Height);
        for (var y = Math.Max(0, (int)(centreY - range)); y < Math.Min(Map.Height, centreY + range); y++)
            for (var x = Math.Max(0, (int)(centreX - range)); x < Math.Min(Map.Width, centreX + range); x++)
            {
                var distance = MathF.Sqrt((x + 0.5f - centreX) * (x + 0.5f - centreX) + (y + 0.5f - centreY) * (y + 0.5f - centreY));
                var sight = Math.Clamp((range - distance) / soft, 0, 1);
                ref var seen = ref _seen[y * Map.Width + x];
                if (seen < sight)
                    seen = MathF.Min(sight, seen + faded + (sight - seen) * open);
            }
    }
}
