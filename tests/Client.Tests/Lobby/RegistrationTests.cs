using Thornmaw.Engine;
using Thornmaw.Services;
using Xunit;

namespace Thornmaw.Client.Tests.Lobby;

public sealed class RegistrationTests : SteeredGame
{
    private static RegisterPlayerScreenView Form => Objects.Find<RegisterPlayerScreenView>()!;

    [Fact]
    public void WithoutAWayToSignInThePlayerRegistersAndKeepsTheName()
    {
        OpenForm(Authtypes.None);

        Assert.Equal("You must accept the EULA before creating an account.", Create("Rex"));
        Click(Form.EULA_Toggle);
        Assert.False(Form.ErrorText.IsActiveAndEnabled);
        Assert.Equal("You must accept the Privacy Policy before creating an account.", Create("Rex"));
        Click(Form.Privacy_Toggle);
        Assert.Equal("Only Alphanumeric characters and single spaces are allowed", Create(" Rex"));
        Assert.Equal(0, Server.CountRequests("InitAccountDefaults"));

        Create("Rex 2");
        Until(() => Windows.IsActive(MenuWindows.Header) && Shows("Rex 2"));
        Restart();
        Assert.Equal("Rex 2", Account.Nickname);

        static string Create(string name)
        {
            Form.NicknameInput.Value = name;
            Click(Form.CreateAccountButton);
            return Form.ErrorText.Value;
        }
    }

    [Theory]
    [InlineData(PlayedWith.Keys)]
    [InlineData(PlayedWith.Gamepad)]
    public void KeysAloneOrAGamepadAloneFillInTheForm(PlayedWith device)
    {
        Device = device;
        OpenForm(Authtypes.None);
        if (device == PlayedWith.Gamepad)
            Tap(GamepadButton.South);

        Spell("Rex");
        Press("Licence/Accept");
        Press("Privacy/Accept");
        Press("Form/Create");

        Until(() => IsHome && Account.Nickname == "Rex");
    }

    [Fact]
    public void AWayThatTheGameCannotUseLeadsToTheRegistration()
    {
        OpenForm(Authtypes.Steam);
        Assert.Equal("Can't sign in", Popup!.MessageTitle!.Value);

        Tap(Key.Escape);

        Assert.True(Windows.IsActive(MenuWindows.Registration) && !Windows.IsActive(MenuWindows.Loading));
    }

    [Fact]
    public void ACancelledSocialSignInCanBeTriedAgainAndSuggestsTheNetworksName()
    {
        OpenForm(Authtypes.None);
        var auth = Get<BackendAuthService>();
        (Form.EULA_Toggle.IsOn, Form.Privacy_Toggle.IsOn, auth.SocialNetwork.Identity.Name) = (true, true, "Fern");
        Assert.False(Form.FacebookConnectButton.IsActiveAndEnabled);

        auth.SocialNetwork.Identity.NextOutcome = IdentityOutcome.Cancelled;
        Form.FacebookConnectButton.OnClick.Invoke();
        Until(() => Popup is not null);
        Assert.Equal(("Facebook Login Cancelled", Authtypes.None), (Popup!.MessageTitle!.Value, auth.AuthType));

        auth.SocialNetwork.Identity.NextOutcome = default;
        Form.FacebookConnectButton.OnClick.Invoke();
        Until(() => Account.Nickname == "Fern");
        Assert.Equal(Authtypes.Facebook, auth.AuthType);
    }

    private static void OpenForm(Authtypes stored)
    {
        Preferences.SetInt("BackendAuthType", (int)stored);
        Boot();
        Seconds(0.5f);
    }
}
