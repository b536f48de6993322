using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests.Lobby;

public sealed class SettingsTests : OnlineGame
{
    private static SettingsScreenController Settings => Get<SettingsScreenController>();

    public override void Dispose()
    {
        Quality.Level = Quality.Names.Count - 1;
        base.Dispose();
    }

    [Fact]
    public void SettingsActAtOnceAndSurviveARestart()
    {
        OpenSettings();
        Assert.False(Settings.View.LeaveGameButton.IsActiveAndEnabled);

        Control<Slider>("Music/Control").Value = 0;
        Click("Left/Fog");
        Assert.False(FogOfWar.Enabled, "It was on until now.");
        Click("Left/Fog");
        Assert.True(FogOfWar.Enabled);
        Click("Left/Battery");
        Control<Dropdown>("Quality/Control").Value = 0;
        Assert.Equal((0, 30, false), (Quality.Level, Application.TargetFrameRate, FogOfWar.Enabled));
        Click("Foot/Done");

        Restart();
        Assert.Equal(0, QualitySettingsDropdown.StoredLevel);
        Assert.True(BatterySaverToggle.BatterySaveOn);
        Assert.Equal(0, Objects.FindAll<AudioMixerValueHandler>().Single(static volume => volume.prefsName == "MusicVolume").Value);
    }

    [Fact]
    public void EscapeGoesBackOneStepFromADropdownAndFromTheChoiceOfKeys()
    {
        OpenSettings();

        Click("Quality/Control");
        Tap(Key.Escape);
        Assert.True(Settings.SettingsScreen.ActiveSelf && !Control<Dropdown>("Quality/Control").IsOpen);
        Click(Settings.View.RemapperButton);
        Assert.True(Settings.View.controlMapper.IsOpen && !Settings.SettingsScreen.ActiveSelf);
        Assert.NotNull(EventSystem.Current!.SelectedObject);
        Tap(Key.Escape);
        Assert.True(Settings.SettingsScreen.ActiveSelf);
        Tap(Key.Escape);
        Assert.False(Settings.IsOpen);

        Tap(Key.Escape);
        Click(Settings.View.QuitButton);
        Assert.True(Application.IsQuitting);
    }

    [Fact]
    public void TheChoiceOfKeysCoversNoMatchThatBegins()
    {
        OpenSettings();
        Click(Settings.View.RemapperButton);
        // As when the leader of a squad starts.
        Scenes.Define("Match", static () => new SceneObject("Match"));
        Scenes.Load("Match");
        Frames(4);
        Assert.False(Settings.IsOpen);
    }

    [Fact]
    public void AMessageIsSeenOverTheChoiceOfKeys()
    {
        OpenSettings();
        Click(Settings.View.RemapperButton);
        Click("Row/Control");
        Seconds(0.3f);
        var controls = Devices.Actions.Save();
        Get<MessageManager>().ShowError("Can't sign in", "The server does not answer.");
        Seconds(0.3f);
        Assert.True(IsOnTop(Popup!.CloseButton!));
        Tap(Key.Return);
        Assert.True(Popup is null && Settings.View.controlMapper.IsOpen);
        Assert.Equal(controls, Devices.Actions.Save());

        Tap(Key.K);
        Assert.NotEqual(controls, Devices.Actions.Save());
    }

    [Fact]
    public void AChosenKeyIsKeptWhenTheGameIsClosedOnThatScreen()
    {
        OpenSettings();
        Click(Settings.View.RemapperButton);
        Click("Row/Control");
        Seconds(0.3f);
        Tap(Key.K);
        var chosen = Devices.Actions.Save();
        Quit();
        Assert.NotEqual(chosen, Devices.Actions.Save());
        ControlMapper.LoadSaved();
        Assert.Equal(chosen, Devices.Actions.Save());
    }

    [Fact]
    public void LeavingAMatchReturnsToAWorkingLobbyWithoutARejoinPrompt()
    {
        SignIn();
        Get<GamePlayConfig>().LoadsLand = false;
        Click("Next/Battle");
        Until(() => LockstepGame.Running && !Objects.Find<LoadingUIScreen>()!.Content!.ActiveSelf, seconds: 60);
        Assert.True(Preferences.GetInt("FOW") == 1, "Whoever has never opened the settings sees the fog too.");
        Preferences.SetString(StoredRoom.RoomKey, "a room with others");

        Settings.Show();
        Frames(2);
        Assert.True(EventSystem.Current!.SendNavigation);
        Tap(Key.Escape);
        Assert.False(Settings.IsOpen || EventSystem.Current.SendNavigation);
        Settings.Show();
        Click(Settings.View.QuitButton);
        Until(() => Popup is not null, 1);
        Assert.Contains("you can come back to it", Popup!.MessageBody!.Value);
        Tap(Key.Escape);
        Assert.False(Application.IsQuitting);
        Click(Settings.View.LeaveGameButton);
        Assert.Equal("", StoredRoom.Name);

        Click("Next/Battle");
        Assert.False(LockstepGame.Running);
        Until(() => LockstepGame.Running || Windows.IsActive(MenuWindows.PreMatch));
    }

    [Fact]
    public void ACommentGoesOutAsAMailOnceItIsLongEnough()
    {
        var opened = new List<Uri>();
        OpenSettings();
        Assert.False(Settings.View.CommentPost_Button.IsActiveAndEnabled);
        Application.LinkOpener = opened.Add;
        PromiseCloudScript.OnGetTitleData.Invoke(new() { Data = new() { ["UserCommentEmail"] = "team@example.org" } });
        Settings.Show();
        Frames(2);

        Send("Good");
        Assert.Equal("Comment too short", Popup!.MessageTitle!.Value);
        Tap(Key.Escape);
        Send("A&B c");

        Assert.Equal($"mailto:team@example.org?subject=Comment%20from%20{Account.BackendId}&body=A%26B%20c", Assert.Single(opened).AbsoluteUri);

        static void Send(string comment)
        {
            Settings.View.CommentPost_Text.Value = comment;
            Click(Settings.View.CommentPost_Button);
        }
    }

    [Fact]
    public void TheLinkButtonReportsEveryOutcomeAndWorksAgain()
    {
        OpenSettings();
        var auth = Get<BackendAuthService>();
        auth.SocialNetwork.IsOffered = true;
        Settings.Show();
        Frames(2);

        Server.Refused.Add("Link");
        Assert.Equal(("Link Facebook Error", "connect", Authtypes.Silent), Press());
        Server.Refused.Clear();
        Assert.Equal(("Link Facebook Success", "unlink", Authtypes.Facebook), Press());
        Assert.Equal(("Unlink Facebook Success", "connect", Authtypes.Silent), Press());

        (string, string, Authtypes) Press()
        {
            Click(Settings.View.FacebookButton);
            Until(() => Popup is not null);
            var title = Popup!.MessageTitle!.Value;
            Tap(Key.Escape);
            return (title, Settings.View.FacebookButtonText.Value, auth.AuthType);
        }
    }

    [Fact]
    public void TheHeaderKeepsClearOfANotchUnlessTheSettingIsOff()
    {
        OpenSettings();
        var (hero, notch) = (Find("Header/Hero")!, Settings.View.NotchToggle);
        var before = hero.ScreenRect.X;
        Assert.False(notch.IsActiveAndEnabled);

        Devices.HasNotch = true;
        Settings.Show();
        Frames(2);
        Assert.Equal(before + 90, hero.ScreenRect.X, 0.5f);

        Click(notch);
        Assert.Equal(before, hero.ScreenRect.X, 0.5f);
        Assert.False(IOSNotchToggle.StoredValue);
    }

    [Theory]
    [InlineData(0, "Low", 1)]
    [InlineData(1, "High", 2)]
    [InlineData(2, "High", 3)]
    public void DetailsFollowTheQuality(int level, string shownModel, int details)
    {
        var holder = new SceneObject("Holder", null, active: false);
        var models = holder.AddComponent<QualityControlledLOD>().lodPrefabs = [new("Low"), new("High")];
        holder.AddComponent<QualityControlledPrefabInstantiation>().lodPrefabsPerLevel =
            [.. Quality.Names.Select(static name => new QualityControlledPrefabInstantiation.LodLevelPrefabs { prefabs = [new(name)] })];
        holder.SetActive(true);

        QualitySettingsDropdown.OnQualitySettingChanged.Invoke(level);
        Frames(1);

        Assert.Equal(shownModel, Assert.Single(models, static model => model.ActiveSelf).Name);
        Assert.Equal(details, holder.Transform.Children.Count);
    }

    private static void OpenSettings()
    {
        SignIn();
        Click("Header/Settings");
        Seconds(0.3f);
    }

    private static T Control<T>(string path) where T : class => Find("Settings/" + path)!.GetComponent<T>()!;
}
