using System.Runtime.CompilerServices;

namespace Thornmaw.Simulation;

/// <summary>Builds the structures that the match's tier has, where the map wants them.</summary>
internal static unsafe class ObjectiveSetup
{
    public static void BuildAll(Frame frame)
    {
        var layout = frame.Layout;
        var tier = frame.Global->GameController.SpawnConfig!;
        ref var structures = ref frame.Global->ObjectiveController;
        // A generator's shield protects gates and nexus, so where there are no generators nothing is protected.
        var hasShields = tier.CheckEnabled(CharacterSubType.ShieldGenerator);

        if (tier.CheckEnabled(CharacterSubType.Nexus))
        {
            structures.BlueNexus = Build(frame, layout.BlueNexusData, layout.BlueNexusLocation, Team.Blue, hasShields);
            structures.RedNexus = Build(frame, layout.RedNexusData, layout.RedNexusLocation, Team.Red, hasShields);
        }
        if (hasShields)
        {
            // A mission that shields structures shields the generators too, or its player could go and win at once.
            var waits = frame.RuntimeConfig is { isCampaignEnabled: true, CampaignData.Instance.ShieldsStructures: true };
            structures.BlueShieldGen = Build(frame, layout.BlueShieldGeneratorData, layout.BlueShieldGeneratorLocation, Team.Blue, waits);
            structures.RedShieldGen = Build(frame, layout.RedShieldGeneratorData, layout.RedShieldGeneratorLocation, Team.Red, waits);
        }
        if (tier.CheckEnabled(CharacterSubType.Gate))
        {
            (structures.BlueMiddleGate, structures.BlueBottomGate, structures.BlueTopGate) =
                BuildGates(frame, layout.BlueGateData, layout.BlueGateLocations, Team.Blue, hasShields);
            (structures.RedMiddleGate, structures.RedBottomGate, structures.RedTopGate) =
                BuildGates(frame, layout.RedGateData, layout.RedGateLocations, Team.Red, hasShields);
        }
    }

    private static (EntityRefContainer Middle, EntityRefContainer Bottom, EntityRefContainer Top) BuildGates(
        Frame frame, CharacterDataLink data, ObjectivePoint[] places, Team team, bool isShielded)
    {
        var first = new InlineArray3<EntityRefContainer>();
        for (var i = 0; i < 3; i++)
            first[i] = EntityRefContainer.Null;
        for (var i = 0; i < places.Length; i++)
        {
            var gate = Build(frame, data, places[i], team, isShielded);
            if (i < 3)
                first[i] = gate;
        }
        return (first[0], first[1], first[2]);
    }

    private static EntityRefContainer Build(Frame frame, CharacterDataLink data, in ObjectivePoint place, Team team, bool isShielded)
    {
        var structure = data.Instance is ObjectiveData objective ? objective.Build(frame, place, team) : null;
        if (structure == null)
            return EntityRefContainer.Null;
        structure->CharacterStatus.CannotBeAttacked = isShielded;
        return structure->EntityRef;
    }
}
