using Thornmaw.Engine;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests.Presentation;

public sealed class AbilityViewTests : OnlineGame
{
    [Fact]
    public void EverythingThatStrikesCanBeSeenAndNothingOfItStays()
    {
        MatchContent.Load();
        var unseen = Lockstep.AssetDatabase.Current.All.OfType<AbilityData>()
            .Where(ability => EntityPrefab.Find(ability.PrefabName) is not { } prefab || Looks.ViewOf(prefab) == null);
        Assert.Empty(unseen.Select(ability => ability.Name));

        Scenes.Load("GameplayScene");
        LockstepRunner.StartGame(BotMatch.Create(seed: 3, "broken-canopy"), settings: new() { Session = new() { Time = new FrameTime() } });
        var mostShown = 0;
        for (var frame = 0; frame < 40 * 60; frame++)
        {
            Frames(1);
            mostShown = Math.Max(mostShown, Shown);
        }
        Assert.InRange(mostShown, 3, 40);
        LockstepRunner.Current!.Shutdown();
        Frames(120);
        Assert.Equal(0, Shown);
    }

    private static int Shown => Objects.FindAll<AbilityView>().Count(view => view.IsActive);
}
