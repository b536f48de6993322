using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests.Lobby;

public sealed class NavigationTests : SteeredGame
{
    private static readonly string[] Doors =
    [
        "Navigation/Store", "Navigation/Loadout", "Navigation/Season", "Navigation/Friends", "Season/Challenges", "Next/Tier", "Left/Upgrades",
        "Row/Profile", "Header/Settings",
    ];

    private static Selectable? Selected => EventSystem.Current!.SelectedObject?.GetComponent<Selectable>();

    [Theory]
    [InlineData(PlayedWith.Keys)]
    [InlineData(PlayedWith.Gamepad)]
    public void StepsReachEveryControlOfEveryScreenAndOnePressLeadsBack(PlayedWith device)
    {
        Device = device;
        SignIn();
        AssertStepsReachEveryControl();

        foreach (var door in Doors)
        {
            Press(door);
            AssertStepsReachEveryControl();
            Assert.False(IsHome, door);
            foreach (var tab in Find("TitleRow/Tabs")?.SceneObject.GetComponentsInChildren<Toggle>() ?? [])
            {
                StepTo(tab);
                Confirm();
                AssertStepsReachEveryControl();
            }
            GoBack();
            Step(5);
            Assert.True(IsHome, door);
        }
    }

    [Fact]
    public void ALinkIntoTheStoreOpensThePageWithItsGoodsAndNotTheLastOne()
    {
        SignIn();
        (string[] Way, string Page)[] links =
        [
            (["Navigation/Loadout", "SkinPage/More"], "HeroesPage"),
            (["Left/Offers"], "FeaturedPage"),
            (["Navigation/Loadout", "CollectionTab", "Sorting/Shop"], "HeroesPage"),
            (["Navigation/Loadout", "EmoteTab", "EmotePage/More"], "FeaturedPage"),
        ];

        foreach (var (way, page) in links)
        {
            Array.ForEach(way, Click);
            Until(() => Find($"Store/{page}") is not null, 2, page);
            GoHome();
        }
    }

    [Fact]
    public void ThePageThatALinkOpensHasTheSelectionOnItsOwnTab()
    {
        SignIn();
        Find("Row/Gold")!.SceneObject.GetComponent<Selectable>()!.Select();
        Tap(Key.Return);
        Until(() => Find("Store/GoldGemsPage") is not null, 2);
        Seconds(0.5f);
        Assert.Equal("GoldGems", Selected?.Name);
    }

    private static void AssertStepsReachEveryControl()
    {
        Step(6);
        Assert.True(Selected is { } selected && IsOnTop(selected), "No selection is to be seen.");
        List<Selectable> reached = [Selected!];
        for (var i = 0; i < reached.Count; i++)
        {
            var from = reached[i];
            Selectable?[] neighbours = [from.FindSelectableOnLeft(), from.FindSelectableOnRight(), from.FindSelectableOnUp(), from.FindSelectableOnDown()];
            reached.AddRange([.. neighbours.OfType<Selectable>().Except(reached)]);
        }
        var offered = Objects.FindAll<Selectable>().Where(static control => control.Enabled && control.IsInteractable);
        Assert.Empty(offered.Where(static control => control.Navigation != NavigationMode.None && IsOnTop(control)).Except(reached).Select(PathTo));

        static string PathTo(Selectable control) => string.Join('/', PathOf(control.Transform).Split('/').TakeLast(3));
    }
}
