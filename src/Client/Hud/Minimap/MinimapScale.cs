using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Lets the map of the match fill the minimap, however large it is.</summary>
public sealed class MinimapScale : Behaviour
{
    /// <summary>Metres between a map's extent and its cliffs.</summary>
    private const int MarginMetres = 2;

    public MiniMapCameraTap tap = null!;
    public MapGround ground = null!;
    public MapIconManager icons = null!;

    protected override void OnFrame()
    {
        if (LockstepGame.RuntimeConfig?.Map.Instance is not { } map)
            return;
        // The minimap is twice as wide as high.
        var depth = map.WorldExtent - MarginMetres;
        (tap.mapBounds, ground.metres, icons.width, icons.height) = (new(2 * depth, 0, depth), new(2 * depth, depth), 2 * depth, depth);
        Enabled = false;
    }
}
