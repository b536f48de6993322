using System.Numerics;
using Thornmaw.Client.DevScenes;
using Thornmaw.Client.Tests.Framework;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests.Presentation;

/// <summary>A match is played in the real arena, and what is drawn of it is compared with the match.</summary>
public sealed unsafe class BotMatchTests : RunningGame
{
    [Fact]
    public void TheArenaShowsTheMatchAndASecondOneStartsClean()
    {
        // Other tests play with content of their own.
        MatchContent.Load();
        OpenMenu();
        var counts = new List<int>();
        foreach (var length in (int[])[7, 3])
        {
            DirectMatch.Open(BotMatch.Create(seed: length, player: AssetDatabase.Current.All.OfType<HeroData>().First()));
            for (var second = 0; second < length; second++)
            {
                Step(10, 0.1f);
                if (second > 2)
                    CompareWithMatch();
                // Play has begun, and nobody has met an enemy yet.
                if (second == 6)
                    TakeBackADeath();
            }
            LobbyScene.Return();
            Step(5);
            Assert.False(LockstepGame.Running);
            Assert.Empty(ViewHelper.EntityRefToCharacterView);
            Assert.Empty(ViewHelper.blueHeroViews.Concat(ViewHelper.redHeroViews));
            Assert.Equal(["Menu"], Scenes.All.Select(scene => scene.Name));
            counts.Add(Objects.FindAll<Component>(includeInactive: true).Count);
        }
        Assert.Equal(counts[0], counts[1]);
    }

    /// <summary>A death is shown as soon as it is predicted, and the next ticks may take it back.</summary>
    private static void TakeBackADeath()
    {
        var hero = ViewHelper.localPlayerView!;
        Assert.False(hero.IsDead);
        var states = new List<UIState>();
        BrakkaUIMediator.SetUIState.AddListener(states.Add);
        EventOnCharacterDeath.OnRaised!.Invoke(Death(hero.EntityRef));
        Assert.True(hero.IsDead && CameraController.playerDead);

        Step(2, 0.02f);
        Assert.False(hero.IsDead || CameraController.playerDead);
        Assert.True(hero.GetComponent<CharacterViewVisionHandler>()!.graphicsMap!.skinnedMeshRenderers.TrueForAll(surface => surface.Enabled));
        Assert.Equal([UIState.Dead, UIState.InGame], states.Distinct());
        // Nor does the camera leave for a team mate later on.
        Step(25, 0.1f);
        var camera = CameraController.instance!;
        Assert.InRange(Vector3.Distance(hero.Transform.Position + camera.cameraOffset, camera.Transform.Position), 0, 0.01f);
        BrakkaUIMediator.SetUIState.RemoveListener(states.Add);
    }

    /// <summary>Bosses count as objectives too, and still have a colour of their own.</summary>
    [Theory]
    [InlineData("tamed-tyrant", Team.Blue, nameof(HealthBarTemplate.TeamBoss))]
    [InlineData("tamed-tyrant", Team.Red, nameof(HealthBarTemplate.EnemyBoss))]
    [InlineData("wild-tyrant", Team.None, nameof(HealthBarTemplate.NeutralBoss))]
    [InlineData("nexus", Team.Red, nameof(HealthBarTemplate.EnemyObjective))]
    [InlineData("sentinel", Team.Blue, nameof(HealthBarTemplate.TeamObjective))]
    [InlineData("grazer", Team.None, nameof(HealthBarTemplate.NeutralCamp))]
    [InlineData("pyro", Team.Blue, nameof(HealthBarTemplate.TeamPlayer))]
    public void ColoursTellFriendFromFoe(string name, Team team, string color)
    {
        MatchContent.Load();
        ViewHelper.localTeam = Team.Blue;
        var character = default(Character);
        character.CharacterData = AssetDatabase.Current.All.OfType<CharacterData>().First(data => data.Name == name);
        character.CharacterStatus.Team = team;
        var view = new SceneObject("View", null, active: false).AddComponent<HeroView>();
        Assert.Equal(typeof(HealthBarTemplate).GetField(color)!.GetValue(HealthBarHelper.CurrentTemplate),
            HealthBarHelper.GetColorBasedOnTeamAndType(view, &character));
    }

    // Raised by a tick that the session then plays again.
    private static EventOnCharacterDeath Death(EntityRef hero)
    {
        var frame = LockstepGame.Frame!;
        frame.Events.OnCharacterDeath(hero, EntityRef.None, default);
        var raised = frame.EventsHead;
        while (raised is not EventOnCharacterDeath)
            raised = raised!.Next;
        return (EventOnCharacterDeath)raised;
    }

    private static void CompareWithMatch()
    {
        var frame = LockstepGame.Frame!;
        var characters = frame.GetAllCharacters();
        while (characters.Next())
        {
            var character = characters.Current;
            var what = $"{character->CharacterData.Name} {character->_entity.EntityRef} at tick {frame.Number}";
            Assert.True(character->_entity.EntityRef.TryGetCharacterView(out var view), $"no view of {what}");
            Assert.Equal(character->CharacterStatus.IsDead, view.IsDead);
            if (character->CharacterStatus.IsDead)
                continue;
            Assert.InRange(Vector3.Distance(view.Transform.Position, character->Transform2D.Position.ToWorld()), 0, 3);
            var seen = CharacterViewVisionHandler.VisibleCheck(character);
            if (view is HeroView)
                Assert.True(view.GetComponent<CharacterViewVisionHandler>()!.GetIsShowing == seen, $"{what} is seen: {seen}");
        }
    }
}
