using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Paints those parts of bodies that tell friend from foe: whatever their files call "team".</summary>
public static class SidePaint
{
    private const string Part = "team";

    private static readonly Color Own = new(0.18f, 0.62f, 1);
    private static readonly Color Enemy = new(1, 0.24f, 0.18f);
    private static readonly Color Nobody = new(0.75f, 0.55f, 1);

    /// <summary>For buildings, banners and vehicles: blue for <see cref="ViewHelper.FriendlyTeam"/>, red for its enemy.</summary>
    public static Color OfBuildings(Team team) => team == Team.None ? Nobody : team == ViewHelper.FriendlyTeam ? Own : Enemy;

    public static void Apply(SceneObject rig, Color color)
    {
        foreach (var surface in rig.GetComponentsInChildren<MeshRenderer>(includeInactive: true))
        {
            if (surface.Body is not { } body || !body.Swatches.Any(static swatch => swatch.Name == Part))
                continue;
            var palette = body.ColoursOf(surface.Skin).Select(swatch => swatch.Name == Part ? swatch with { Color = color } : swatch).ToArray();
            foreach (var material in surface.Materials)
                material.Palette = palette;
        }
        foreach (var light in rig.GetComponentsInChildren<Projector>(includeInactive: true))
            if (light.Mark == GroundMark.Light)
                light.Color = color;
    }
}
