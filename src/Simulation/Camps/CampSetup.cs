namespace Thornmaw.Simulation;

/// <summary>Founds the camps that the map and the match's tier ask for.</summary>
internal static unsafe class CampSetup
{
    public static void FoundAll(Frame frame)
    {
        var map = frame.Layout;
        var tier = frame.Global->GameController.SpawnConfig!;
        var isTutorial = frame.RuntimeConfig.isCampaignEnabled;
        var objectives = &frame.Global->ObjectiveController;
        objectives->CapturedBoss.IsNull = true;

        if (tier.CheckEnabled(CharacterSubType.BossMob) && map.BossCampData.Instance is { } bossCamp)
        {
            var camp = bossCamp.CreateCamp(frame, map.BossCampLocation, Team.None);
            if (!isTutorial && camp != null)
                bossCamp.RespawnCamp(frame, camp);
        }
        // The tutorial's script fills camps when it needs them.
        if (isTutorial)
            return;

        if (tier.CheckEnabled(CharacterSubType.Protector))
        {
            FoundProtectorCamps(frame, Team.Blue, map.BlueProtectorCampsLocation, objectives->BlueShieldGen, objectives->BlueNexus,
                map.BlueShieldGenProtectorPatrolLocations, map.BlueNexusProtectorPatrolLocations);
            FoundProtectorCamps(frame, Team.Red, map.RedProtectorCampsLocation, objectives->RedShieldGen, objectives->RedNexus,
                map.RedShieldGenProtectorPatrolLocations, map.RedNexusProtectorPatrolLocations);
        }

        foreach (var point in map.CampPoints)
        {
            if (point.CampData.Instance is not { } data)
                continue;
            var camp = data.CreateCamp(frame, point);
            if (camp != null)
                data.RespawnCamp(frame, camp);
        }
    }

    /// <summary>The first protector guards the shield generator, all others the nexus.</summary>
    private static void FoundProtectorCamps(
        Frame frame, Team team, ObjectivePoint[] places, EntityRefContainer generator, EntityRefContainer nexus,
        ObjectivePoint[] generatorPatrol, ObjectivePoint[] nexusPatrol)
    {
        if (frame.Layout.ProtectorCampData.Instance is not { } data)
            return;
        for (var i = 0; i < places.Length; i++)
        {
            var guarded = frame.GetCharacter(i == 0 ? generator : nexus);
            var camp = guarded == null ? null : data.CreateCamp(frame, places[i], team);
            if (camp == null)
                continue;
            guarded->AICharacterStatus.ObjectiveProtectorCamp = camp->EntityRef;
            var patrol = i == 0 ? generatorPatrol : nexusPatrol;
            for (var p = 0; p < Camp.PatrolLocationsSize && p < patrol.Length; p++)
                camp->PatrolLocations[p] = patrol[p].Position;
            data.RespawnCamp(frame, camp);
        }
    }
}
