using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.Content;

/// <summary>Everything on a map fits into a match, stands where it may and can be walked to.</summary>
internal sealed class LayoutCheck(MapObjectivePointsData layout, ContentCheck.Report report)
{
    private const int Heroes = 6;
    private const int Pets = Heroes * Character.PetsSize;
    private const int BossAndBossMob = 2;

    public void Run()
    {
        CheckSpawns();
        CheckRoom();
        report.Require(layout.PlayerAIData.Instance!.PriorityPoints.Count > 0, layout, nameof(layout.PlayerAIData),
            "bots need the lanes of this map: base a brain on theirs and add PriorityPoints");
        CheckBrush();
        CheckHealZone(nameof(layout.BlueHealZone), layout.BlueHealZone, layout.BlueNexusLocation, layout.BlueShieldGeneratorLocation, layout.BlueGateLocations);
        CheckHealZone(nameof(layout.RedHealZone), layout.RedHealZone, layout.RedNexusLocation, layout.RedShieldGeneratorLocation, layout.RedGateLocations);
        if (layout.PathfindingData.Instance is { Nodes.Length: > 0 } paths)
            new WayCheck(layout, paths, report).Run();
        else
            report.Add(layout, nameof(layout.PathfindingData), "its paths have no points");
    }

    private void CheckSpawns()
    {
        const int needed = Heroes / 2;
        report.Require(layout.BlueSpawnPointLocations.Length >= needed, layout, nameof(layout.BlueSpawnPointLocations), $"a team has {needed} heroes");
        report.Require(layout.RedSpawnPointLocations.Length >= needed, layout, nameof(layout.RedSpawnPointLocations), $"a team has {needed} heroes");
        report.Require(layout.BlueGateLocations.Length > 0, layout, nameof(layout.BlueGateLocations), "there has to be a middle gate");
        report.Require(layout.RedGateLocations.Length > 0, layout, nameof(layout.RedGateLocations), "there has to be a middle gate");
    }

    private void CheckRoom()
    {
        var protectors = layout.BlueProtectorCampsLocation.Length + layout.RedProtectorCampsLocation.Length;
        var structures = 4 + layout.BlueGateLocations.Length + layout.RedGateLocations.Length;
        var mobs = layout.CampPoints.Where(point => point.CampData.Instance is not InanimateCamp).Sum(MostMobs);
        var pots = layout.CampPoints.Where(point => point.CampData.Instance is InanimateCamp).Sum(MostMobs);

        AtMost(UtilityAI.Capacity, Heroes + Pets + protectors + BossAndBossMob + mobs, "brains");
        AtMost(Character.Capacity, Heroes + Pets + protectors + BossAndBossMob + mobs + pots + structures, "characters");
        AtMost(Camp.Capacity, layout.CampPoints.Length + protectors + 1, "camps");

        void AtMost(int room, int needed, string what) =>
            report.Require(needed <= room, layout, nameof(layout.CampPoints), $"a match has room for {room} {what}, and this one could need {needed}");
    }

    private static int MostMobs(CampPoint point)
    {
        var camp = point.CampData.Instance!;
        return (camp.levelStats ?? []).Append(camp.defaultStats).Max(level => FPMath.Min(level.mobs?.Length ?? 0, Camp.MobsSize));
    }

    /// <summary>Players see the map's brush, and the layout's hides them: both have to be the same.</summary>
    private void CheckBrush()
    {
        if (layout.PathfindingData.Instance?.Grid?.Map.Instance is not { } map)
            return;
        var seen = map.StaticColliders.Where(static collider => collider.Layer == Layers.Brush).ToList();
        foreach (var grass in seen.Where(grass => !Array.Exists(layout.Brush, zone => IsSame(grass, zone))))
            report.Add(layout, nameof(layout.Brush),
                $"the brush of '{map.Name}' at {grass.Position} would hide nobody: the same box, without Rotation, belongs here");
        foreach (var (i, zone) in layout.Brush.Index().Where(entry => !seen.Exists(grass => IsSame(grass, entry.Item))))
            report.Add(layout, $"{nameof(layout.Brush)}[{i}]", $"no grass would be seen there: '{map.Name}' needs the same box on its layer Brush");
    }

    private static bool IsSame(StaticCollider grass, ZoneData zone) =>
        grass.Position == zone.Position && grass.Rotation == 0
        && zone.Shape is { Kind: ShapeKind.Box } box && grass.Shape.BoxExtents == box.BoxExtents;

    private void CheckHealZone(string field, ZoneData zone, ObjectivePoint nexus, ObjectivePoint generator, ObjectivePoint[] gates)
    {
        report.Require(zone.Shape != null, layout, field, "it needs a box");
        report.Require(zone.Shape == null || !gates.Append(nexus).Append(generator).Any(point => zone.Contains(point.Position)),
            layout, field, "a structure inside would heal without end");
    }
}
