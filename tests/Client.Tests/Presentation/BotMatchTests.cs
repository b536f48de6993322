using System.Numerics;
using Thornmaw.Client.DevScenes;
using Thornmaw.Client.Tests.Framework;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests.Presentation;

/// <summary>Bots play in the real arena, and what is drawn of it is compared with the match.</summary>
public sealed unsafe class BotMatchTests : RunningGame
{
    [Fact]
    public void TheArenaShowsTheMatchAndASecondOneStartsClean()
    {
        MatchContent.Load();
        DeveloperScenes.Define();
        // Other tests play with content of their own.
        MatchContent.Load();
        OpenMenu();
        var counts = new List<int>();
        foreach (var length in (int[])[40, 8])
        {
            Scenes.Load("BotMatch");
            for (var second = 0; second < length; second++)
            {
                Step(20, 0.05f);
                if (second > 2)
                    CompareWithMatch();
            }
            Scenes.Load("Menu");
            Step(5);
            Assert.False(LockstepGame.Running);
            Assert.Empty(ViewHelper.EntityRefToCharacterView);
            Assert.Empty(ViewHelper.blueHeroViews.Concat(ViewHelper.redHeroViews));
            Assert.Equal(["Menu"], Scenes.All.Select(scene => scene.Name));
            counts.Add(Objects.FindAll<Component>(includeInactive: true).Count);
        }
        Assert.Equal(counts[0], counts[1]);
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
