using Thornmaw.Simulation.Authoring;
using Thornmaw.Simulation.Campaign;
using Thornmaw.Simulation.Campaign.Editor;
using Thornmaw.Simulation.Content;
using Xunit;
using static Thornmaw.Simulation.AI.AIDirectories;

namespace Thornmaw.Simulation.Tests.Authoring;

public sealed class GraphTests
{
    [Fact]
    public void SelectorsAreNumberedAndLinkedGraphsComeAlong()
    {
        var main = """
            {
              "root": { "qualifierInputs": [{ "scorerInputs": ["IsHealthLow"], "actionInputs": ["#second", "#other"] }] },
              "selectors": { "first": {}, "second": { "type": "FirstScoreWins", "defaultQualifier": { "score": 3, "actionInputs": ["#first"] } } },
            }
            """;
        var other = """{ "root": { "defaultQualifier": { "actionInputs": ["#own"] } }, "selectors": { "own": {} } }""";

        var brain = BrainReader.Read(new ContentFile("main.json", main), name => name == "other" ? new ContentFile("other.json", other) : null);

        Assert.Equal([0, 1, 2, 3], brain.allSelectors.Select(selector => selector.Index));
        Assert.Equal(SelectorType.FirstScoreWins, brain.allSelectors[1].type);
        var actions = brain.BaseSelector.qualifiers[0].actions;
        Assert.Equal([1, 2], actions.Select(action => action.connectedSelectorID));
        Assert.Equal(0, brain.allSelectors[1].defaultQualifier!.actions[0].connectedSelectorID);
        Assert.Equal(3, brain.allSelectors[2].defaultQualifier!.actions[0].connectedSelectorID);
    }

    [Theory]
    [InlineData("""{ "root": { "qualifierInputs": [{ "name": "heal", "scorerInputs": ["IsHungry"] }] } }""", "'heal'.scorerInputs[0]")]
    [InlineData("""{ "root": { "qualifierInputs": [{ "name": "heal", "actionInputs": ["#nowhere"] }] } }""", "'heal'")]
    [InlineData("""{ "root": { "qualifierInputs": [{ "name": "heal", "speed": 3 }] } }""", "'heal'")]
    [InlineData("""{ "root": { "defaultQualifier": { "actionInputs": ["#a"] } }, "selectors": { "a": { "defaultQualifier": { "actionInputs": ["#a"] } } } }""",
        "root: 'a': 'a' leads back to itself")]
    [InlineData("""{ "root": { "defaultQualifier": { "actionInputs": ["#brain"] } } }""", "leads back")]
    [InlineData("""{ "selectors": {} }""", "root")]
    [InlineData("""{ "root": {}, "selectors": ["a"] }""", "selectors")]
    public void BrokenBrainsNameTheNode(string text, string node)
    {
        var mistake = Assert.ThrowsAny<FormatException>(() =>
            BrainReader.Read(new ContentFile("brain.json", text), name => name == "brain" ? new ContentFile("brain.json", text) : null));
        Assert.Contains(node, mistake.Message, StringComparison.Ordinal);
    }

    /// <summary>The classes are found by name, so a renamed one would fail only in a match that uses it.</summary>
    [Fact]
    public void EveryTestAndActionHasItsClass()
    {
        foreach (var test in Enum.GetValues<ScorerType>().Except([ScorerType.None]))
            Assert.Equal($"{test}", GetScorer(new() { type = test }).GetType().Name);
        foreach (var action in Enum.GetValues<ActionType>().Except([ActionType.Composite, ActionType.Selector]))
            Assert.Equal($"{action}", GetActionByType(action)!.GetType().Name);
        foreach (var test in Enum.GetValues<CampaignDirectories.ScorerType>())
            Assert.Equal($"{test}", CampaignDirectories.GetScorer(new() { type = test }).GetType().Name);
        foreach (var action in Enum.GetValues<CampaignDirectories.ActionType>())
            Assert.Equal($"{action}", CampaignDirectories.GetActionByType(new() { type = action }).GetType().Name);
        Assert.Throws<InvalidDataException>(() => GetScorer(new()));
    }

    [Fact]
    public void MissionStepsKeepTheirOrderTextsAndPlaces()
    {
        var mission = MissionReader.Read(new ContentFile("mission.json", """
            {
              "steps": [
                { "actionInputs": [{ "type": "NextUI", "descriptionInput": "Hello!" }] },
                { "scorerInputs": ["WaitForContinue"], "actionInputs": [{ "type": "SetMovementTargetLocation", "positionInput": [3, -4] }] },
                { "scorerInputs": ["WaitToReachLocation"],
                  "actionInputs": [{ "type": "HideUIGroup", "uiGroupInput": "MiniMap" }, { "type": "StartAnimation", "animationNameInput": "wave" }] },
              ],
            }
            """));
        Assert.Equal(["Hello!", "", ""], mission.UIDescriptions);
        Assert.Equal(["", "", "wave"], mission.AnimationNames);
        Assert.Equal(-4, mission.allQualifiers[1].actions[0].position.Y);
        Assert.Equal(UIGroup.MiniMap, mission.allQualifiers[2].actions[0].uiGroup);
    }

    [Theory]
    [InlineData("""{ "steps": [{}, { "name": "walk", "scorerInputs": ["WaitForever"] }] }""", "step 1 'walk'")]
    [InlineData("""{ "steps": [{ "actionInputs": [{ "type": "NextUI", "positionInput": [1, 2] }] }] }""", "step 0.actionInputs[0]")]
    [InlineData("""{ "steps": [{ "actionInputs": [{ "type": "ForceSpawnCampType", "campDataInput": { "data": null } }] }] }""", "campDataInput[0]")]
    [InlineData("""{ "steps": [{}, { "actionInputs": ["GrantReward"] }] }""", "step 1.actionInputs[0]: GrantReward needs its rewardInput")]
    [InlineData("""{ "steps": [{ "actionInputs": [{ "type": "ForceSpawnCampType" }] }] }""", "ForceSpawnCampType needs its campDataInput")]
    [InlineData("""{ "steps": "walk" }""", "steps")]
    public void BrokenMissionsNameTheStep(string text, string step)
    {
        var mistake = Assert.ThrowsAny<FormatException>(() => MissionReader.Read(new ContentFile("mission.json", text)));
        Assert.Contains(step, mistake.Message, StringComparison.Ordinal);
    }
}
