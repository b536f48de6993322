using Thornmaw.Engine;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests.Presentation;

public sealed class AbilityViewTests
{
    [Fact]
    public void EverythingThatStrikesCanBeSeenAndNothingOfItStays()
    {
        GameLoop.Reset();
        MatchContent.Load();
        var unseen = Lockstep.AssetDatabase.Current.All.OfType<AbilityData>()
            .Where(ability => EntityPrefab.Find(ability.PrefabName) is not { } prefab || Looks.ViewOf(prefab) == null);
        Assert.Empty(unseen.Select(ability => ability.Name));

        var faults = new List<string>();
        Log.Written += NoteFault;
        try
        {
            Scenes.Load("GameplayScene");
            LockstepRunner.StartGame(BotMatch.Create(seed: 3, "broken-canopy"), settings: new() { Session = new() { Time = new FrameTime() } });
            var mostShown = 0;
            for (var frame = 0; frame < 40 * 60; frame++)
            {
                GameLoop.Step(1 / 60f);
                mostShown = Math.Max(mostShown, Shown);
            }
            Assert.InRange(mostShown, 3, 40);
            LockstepRunner.Current!.Shutdown();
            for (var frame = 0; frame < 120; frame++)
                GameLoop.Step(1 / 60f);
            Assert.Equal(0, Shown);
        }
        finally
        {
            Log.Written -= NoteFault;
            LockstepRunner.Current?.Shutdown();
        }
        Assert.Empty(faults);

        void NoteFault(LogLevel level, string text, object? context)
        {
            if (level >= LogLevel.Error)
                faults.Add(text);
        }
    }

    private static int Shown => Objects.FindAll<AbilityView>().Count(view => view.IsActive);
}
