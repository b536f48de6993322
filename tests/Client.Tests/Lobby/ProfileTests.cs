using Thornmaw.Engine;
using Thornmaw.Services;
using Xunit;

namespace Thornmaw.Client.Tests.Lobby;

public sealed class ProfileTests : SteeredGame
{
    private static ProfileView Screen => Objects.Find<ProfileView>()!;

    private static List<MatchUILoader> Rows => Screen.SceneObject.GetComponentsInChildren<MatchUILoader>();

    [Theory]
    [InlineData(PlayedWith.Mouse)]
    [InlineData(PlayedWith.Keys)]
    [InlineData(PlayedWith.Gamepad)]
    public void ANewNameSurvivesARestart(PlayedWith device)
    {
        Device = device;
        Open();
        Press("Card/Edit");
        Write("Rex 2");
        Until(static () => !Screen.ChangeNameWindow.ActiveSelf, 2);
        Assert.StartsWith("Rex 2\n", Screen.DisplayName.Value);
        Press("Career/Upgrades");
        Assert.False(Windows.IsActive("ProfileScreen"));
        GoBack();
        Assert.Equal("Rex 2", Objects.Find<HeaderView>()!.DisplayName.Value);

        Restart();
        Assert.Equal("Rex 2", Account.Nickname);
    }

    [Fact]
    public void ABadNameIsRefusedWithItsReason()
    {
        Open();
        Server.Refused.Add("UpdateUserTitleDisplayName");
        foreach (var (name, reason) in new[]
        {
            ("Two  spaces", "Only Alphanumeric characters and single spaces are allowed"),
            ("Seventeen letters", "That name is too long!"),
            ("Guest", "Cannot change name to the same name!"),
            ("Fine", "There is no request '_pdateUserTitleDisplayName'."),
        })
        {
            Press("Card/Edit");
            Write(name);
            Until(static () => Popup is not null, 1);
            Assert.Equal((reason, name, 1f), (Popup!.MessageBody!.Value, Screen.NicknameInput.Value, Screen.ErrorText.Alpha));
            GoBack();
            Press("Rename/Close");
        }
    }

    [Theory]
    [InlineData(PlayedWith.Keys)]
    [InlineData(PlayedWith.Gamepad)]
    public void ARefusedNameStaysToBeCorrected(PlayedWith device)
    {
        Device = device;
        Open();
        Press("Card/Edit");
        Write("Two  spaces");
        Until(static () => Popup is not null, 1);
        Devices.Type("behind the popup");
        Frames(2);
        GoBack();
        Frames(2);
        if (device == PlayedWith.Gamepad)
            Press("Keys/r");
        else
            Devices.Type("r");
        Frames(2);
        Assert.Equal("Two  spacesr", Screen.NicknameInput.Value);
    }

    [Fact]
    public void AKeyboardWritesWhileTheLettersForAGamepadAreShown()
    {
        Device = PlayedWith.Gamepad;
        Open();
        Press("Card/Edit");
        Devices.Type("R");
        Frames(2);
        Devices.Type("ex");
        Frames(2);
        Assert.Equal("Rex", Screen.NicknameInput.Value);
        GoBack();
        Assert.Equal("Guest", Screen.NicknameInput.Value);
        Devices.Type("s");
        Frames(2);
        Press("Keys/1");
        Assert.Equal("Guests1", Screen.NicknameInput.Value);
    }

    [Fact]
    public void TheHornsOfAGreetingHeroStayOnTheCard()
    {
        Open();
        var (surface, camera) = (Screen.Figure.Figure!.Surface, Screen.Figure.Picture!.Camera!);
        Screen.Figure.Play("Flourish");
        var highest = 0f;
        for (var frame = 0; frame < 90; frame++)
        {
            Frames(1);
            foreach (var point in surface.Mesh!.Vertices)
            {
                var place = surface.Transform.TransformPoint(surface.Skeleton!.Carry(point.Position, point.Bone0));
                highest = Math.Max(highest, camera.WorldToViewport(place).Y);
            }
        }
        Assert.InRange(highest, 0.9f, 1);
    }

    [Fact]
    public void TheCareerIsSummedAndHeroesAreCountedNotSkins()
    {
        Server.Content.Start.Items.Add("pyro-frost");
        Server.Content.Start.Data["Stats"] =
            """{"pyro":{"Played":2,"Kills":1,"Deaths":2,"Assists":1},"tracker":{"Played":5,"Kills":2,"Deaths":1,"Assists":1}}""";
        // Beyond the first level, ranks are higher than the number of prices in the list.
        Server.Content.Start.Data["Mods"] = """{"Speed":6,"Health":10,"Attack":6,"Armor":6}""";
        Open();

        var (totals, stats) = (Screen.profileUILoader.OptionalPlayerStats!, Screen.profileUILoader.OptionalMods!);
        Assert.Equal(("7", "1.67", "3/6"), (totals.OptionalPlayed!.Value, totals.OptionalKDA!.Value, Screen.HeroesText.Value));
        Assert.Equal((true, false), (stats.speedIndicator!.ActiveSelf, stats.healthIndicator!.ActiveSelf));
        Press("HeroesTab");
        Assert.Equal(["2", "0.5"], Screen.SceneObject.GetComponentsInChildren<ProfileCharacterCardView>().Select(static card => card.KillRatio.Value));
    }

    [Fact]
    public void TheNewestMatchStandsFirstAndADrawReadsAsDefeat()
    {
        Open();
        var history = Screen.profileUILoader.OptionalMatchHistory!;
        Stats[] own = [new() { BackendId = Account.BackendId!, DisplayName = "Me", Kills = 7, Deaths = 3 }];
        Match[] matches =
        [
            new() { Winner = 2, RedStats = [.. own], BlueStats = [new(), new()] },
            new() { Winner = 2, BlueStats = [.. own] },
            new() { Winner = 0, BlueStats = [.. own] },
            new() { Winner = 1 },
        ];

        history.LoadToUIReverse(matches);
        Assert.Equal(["Blue won", "Defeat", "Defeat", "Victory"], Rows.Select(static row => row.OptionalWinLoseText!.Value));
        Assert.Equal("2.33", Rows[1].OptionalKDA!.Value);
        Assert.Null(Find("Replay"));

        history.LoadToUI(matches[..1]);
        Click(Assert.Single(Rows).MatchInfoButton!);
        Assert.Equal([true, true, false], Screen.BlueTeamContainer.Rows.Select(static row => row.Visible));
        Assert.Equal(("Your team", "Me"), (Screen.RedTeamContainer.Title.Value, Screen.RedTeamContainer.Rows[0].PlayerName.Value));
    }

    [Theory]
    [InlineData(PlayedWith.Keys)]
    [InlineData(PlayedWith.Gamepad)]
    public void WithoutAMouseTheOldestMatchScrollsIntoViewAndOpens(PlayedWith device)
    {
        Device = device;
        Open();
        Screen.profileUILoader.OptionalMatchHistory!.LoadToUI(Enumerable.Range(1, 12).Select(static tier => new Match { tier = tier }));
        var oldest = Rows[^1];
        oldest.SceneObject.Name = "Oldest";
        oldest.ReplayButton!.SceneObject.SetActive(true);

        Press("Oldest/Info");
        Assert.StartsWith("Tier 12 ", Screen.ScoreboardTitle.Value);
        GoBack();

        Assert.Equal(oldest.MatchInfoButton!.SceneObject, EventSystem.Current!.SelectedObject);
        Assert.True(Find("Matches/Scroll")!.ScreenRect.Contains(oldest.MatchInfoButton.RectTransform.ScreenRect.Center));
        Assert.Equal(oldest.ReplayButton, oldest.MatchInfoButton.FindSelectableOnRight());
    }

    [Fact]
    public void AReplayThatCannotBeReadLeavesAWorkingLobby()
    {
        Open();
        Objects.Find<ProfileMediator>()!.ReplaySelectedSignal.Dispatch(new() { matchID = "gone" });

        Until(static () => Popup is not null);
        GoBack();

        Assert.Null(Find("Loading screen/Content"));
        Assert.False(HeaderView.NetLockActive);
        GoBack();
        Press("Navigation/Loadout");
        Assert.Equal("Failed to get Replay Stream", Assert.Single(Errors));
        Errors.Clear();
    }

    private void Open()
    {
        SignIn();
        Press("Row/Profile");
        Seconds(0.3f);
    }
}
