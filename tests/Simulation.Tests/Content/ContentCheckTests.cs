using Thornmaw.Simulation.Content;
using Xunit;

namespace Thornmaw.Simulation.Tests.Content;

/// <summary>The content of the game with one more file, which differs from a sound one in a single thing.</summary>
public sealed class ContentCheckTests
{
    private static readonly List<ContentFile> Sound = ShippedContentTests.Read("match");

    [Theory]
    [InlineData("""{ "basedOn": "grazer", "BasicAbility": "grazer-song" }""", "BasicAbility")]
    [InlineData("""{ "basedOn": "grazer", "BasicAbility": "nexus" }""", "BasicAbility")]
    [InlineData("""{ "basedOn": "grazer", "levelStats": [{}, { "MaxHealth": 0 }] }""", "levelStats[1].MaxHealth")]
    [InlineData("""{ "basedOn": "grazer", "levelStats": [{}, { "Speed": 900 }] }""", "levelStats[1].Speed")]
    [InlineData("""{ "basedOn": "grazer-kick", "levelBasedStatsData": [{ "Range": 25 }] }""", "levelBasedStatsData[0].Range")]
    [InlineData("""
        { "kind": "ProjectileAbilityData", "levelBasedStatsData": [{ "ShapeConfig": 0.5, "Cooldown": 1, "Range": 9 }],
          "ProjectileLevelBasedStatsData": [{ "Speed": 200 }] }
        """, "Speed")]
    [InlineData("""{ "kind": "AOEAbilityData", "Skillshot": true, "levelBasedStatsData": [{ "ShapeConfig": 3, "Cooldown": 1, "Range": 9 }] }""",
        "StopMovement")]
    [InlineData("""{ "basedOn": "tyrant-stomp", "levelBasedStatsData": [{ "Range": 0 }] }""", "levelBasedStatsData[0].Range")]
    [InlineData("""
        { "basedOn": "boss-camp", "levelStats": [{ "onCapturedBoosts": [{ "boostType": "TameCampBoost", "randomWeighting": -1 },
          { "boostType": "None" }, { "boostType": "None" }] }] }
        """, "onCapturedBoosts")]
    [InlineData("""
        { "kind": "CampaignData", "Map": "broken-canopy", "Layout": "broken-canopy-layout",
          "Players": [{ "CharacterData": "tracker", "KillstreakData": "mortar" }],
          "allQualifiers": [{}, { "actions": [{ "type": "ForceSpawnCampType", "ObjectivePointType": "BlueMobCampsLocations", "PointIndex": 10 }] }] }
        """, "allQualifiers[1].actions[0]")]
    [InlineData("""
        { "kind": "CampaignData", "Map": "training-ground", "Layout": "training-ground-layout",
          "Players": [{ "CharacterData": "tracker", "KillstreakData": "mortar", "Team": "Blue" }],
          "allQualifiers": [{}, { "actions": [{ "type": "SetMovementTargetLocation", "position": [42, 0] }] }] }
        """, "allQualifiers[1].actions[0]")]
    [InlineData("""
        { "kind": "CampaignData", "Map": "training-ground", "Layout": "training-ground-layout",
          "Players": [{ "CharacterData": "tracker", "KillstreakData": "mortar", "Team": "Blue" }],
          "allQualifiers": [{}, { "scorers": [{ "type": "WaitForAnimationContinue" }] }] }
        """, "allQualifiers[1].scorers")]
    [InlineData("""{ "basedOn": "grazer-camp", "levelStats": [{ "timeToRespawn": 0 }] }""", "levelStats[0].timeToRespawn")]
    [InlineData("""
        { "basedOn": "boss-camp", "levelStats": [{ "onCapturedBoosts": [{ "boostType": "TameCampBoost",
          "boostReference": "tamed-tyrant", "randomWeighting": 1 }] }] }
        """, "onCapturedBoosts")]
    [InlineData("""{ "basedOn": "match-rules", "SetupDelays": { "AISystemDelay": 1 } }""", "SetupDelays.AISystemDelay")]
    [InlineData("""{ "basedOn": "training-ground-heroes", "PriorityPoints": [{ "Position": [0, 0], "BlueTeamWeight": 2, "RedTeamWeight": 3 }] }""",
        "PriorityPoints")]
    [InlineData("""{ "basedOn": "training-ground-layout", "BlueHealZone": { "Position": [-45, 0], "Shape": [20, 20] } }""", "BlueHealZone")]
    [InlineData("""{ "basedOn": "training-ground-layout", "CampPoints": [{ "CampData": "grazer-camp", "Position": [-28, 21] }] }""", "CampPoints[0]")]
    [InlineData("""{ "basedOn": "training-ground-layout", "RedNexusLocation": { "Position": [70, 0] } }""", "RedNexusLocation")]
    [InlineData("""{ "basedOn": "training-ground-layout", "Brush": [{ "Position": [14, 20], "Shape": [8, 5] }] }""", "Brush")]
    [InlineData("""{ "basedOn": "training-ground-layout", "Brush": [{ "Position": [-14, 20], "Shape": 3 }, { "Position": [14, 20], "Shape": [8, 5] }] }""",
        "Brush[0]")]
    [InlineData("""{ "basedOn": "training-ground-layout", "Brush": null }""", "")]
    [InlineData("""{ "basedOn": "mortar", "mortarAmmo": 5 }""", "mortarAmmo")]
    [InlineData("""{ "basedOn": "grazer", "levelStats": [{ "ShapeConfig": 100 }] }""", "levelStats[0].ShapeConfig")]
    [InlineData("""{ "basedOn": "grazer", "mass": 20, "mass": 30 }""", "")]
    public void FaultsAreFoundAndNamed(string text, string field)
    {
        var faults = ContentCheck.Run([.. Sound, new ContentFile("new.json", text)]);
        Assert.Contains(faults, fault => fault.File == "new.json" && fault.Field.Contains(field, StringComparison.Ordinal));
        Assert.All(faults, fault => Assert.Equal("new.json", fault.File));
    }
}
