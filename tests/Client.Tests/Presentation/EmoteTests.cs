using System.Numerics;
using Thornmaw.Client.Tests.Hud;
using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests.Presentation;

/// <summary>Emotes in a room of the real server: the game plays for Blue, beside a friend and against a foe on other clients.</summary>
public sealed unsafe class EmoteTests : RoomGame
{
    private readonly List<string> _shown = [];
    private RelayClient _friend = null!;
    private RelayClient _foe = null!;

    private static EmoteMessageManager Wheel => Objects.Find<EmoteMessageManager>()!;

    [Fact]
    public void TheWheelSendsByEveryDeviceAndOnlyOnceInFiveSeconds()
    {
        Play();
        var sent = new List<object?>();
        _friend.CallReceived += (_, _, arguments, _) => sent.Add(arguments[0]);
        var (button, gamepad) = (Wheel.emoteOpenButton.RectTransform.ScreenRect.Center, Devices.Gamepads[0]);
        Assert.Equal([true, true, false, false], Wheel.buttonChoices.Select(static slot => slot.SceneObject.ActiveSelf));

        Do(() => Devices.MoveMouse(button), () => Devices.PressMouse(), () => Devices.MoveMouse(Slot(1)), () => Devices.ReleaseMouse());
        Do(() => Devices.PressMouse(), () => Devices.PressKey(Key.T), () => Assert.Equal(0, Wheel.canvasGroupOptions.Alpha));
        Do(() => Devices.ReleaseMouse(), () => Devices.ReleaseKey(Key.T), () => Wheel.SendEmote("emote_hello"));
        Assert.Equal(["emote_nice"], _shown);
        Assert.True(Shows("NICE!") && Wheel.cooldownImage.FillAmount > 0.8f);

        Hurry(5);
        Do(() => Devices.BeginTouch(1, button), () => Devices.MoveTouch(1, Slot(0)), () => Devices.MoveTouch(1, button), () => Devices.EndTouch(1));
        Do(() => Devices.BeginTouch(1, button), () => Devices.MoveTouch(1, Slot(0)), () => Devices.EndTouch(1));
        Hurry(5);
        Do(() => Devices.PressKey(Key.T), () => Tap(Key.S), () => Devices.ReleaseKey(Key.T));
        Hurry(5);
        Do(() => gamepad.Connect(), () => gamepad.Press(GamepadButton.RightStick), () => gamepad.SetStick(true, new(-0.5f, 0.7f)));
        Do(() => gamepad.SetStick(true, default), () => gamepad.Release(GamepadButton.RightStick));
        Assert.Equal(["emote_nice", "emote_hello", "emote_nice", "emote_hello"], _shown);
        Assert.Equal(_shown, sent);

        static Vector2 Slot(int index) => ((RectTransform)Wheel.buttonChoices[index].Transform).ScreenRect.Center;
    }

    [Fact]
    public void PeersAreShownOnlyAsThemselvesAndAsTheirTagsAllow()
    {
        Play();
        // A player without emotes still sees those of others.
        Wheel.LoadEmotes([]);
        Assert.Null(Objects.Find<EmoteMessageManager>());
        var (friend, foe) = (Identity("Ben"), Identity("Cy"));

        Send(_foe, "emote_help", foe);
        Send(_friend, "emote_help", friend);
        Send(_friend, "emote_wow", friend);
        Assert.Equal(["emote_help"], _shown);

        Hurry(5);
        Send(_foe, "emote_help", friend);
        Send(_foe, "emote_help", [friend[0], foe[1], foe[2]]);
        Send(_foe, "emote_wow", [foe[0], 9, foe[2]]);
        Send(_foe, "emote_wow", [foe[0], foe[1], friend[2]]);
        Send(_foe, "emote_wow", ["Red", null]);
        Send(_friend, "pyro", friend);
        Send(_foe, "emote_laugh", foe);
        Assert.Equal(["emote_help", "emote_laugh"], _shown);

        static void Send(RelayClient peer, string id, object?[] identity) => Do(() => peer.Call("Emotes", "ReceiveEmote", [id, .. identity], toAll: true));

        static object?[] Identity(string name)
        {
            var status = &CharacterOf(name)->CharacterStatus;
            return [(int)status->Team, ViewOf(name).infoPortrait!.portraitNum, status->RuntimeIndex];
        }
    }

    [Fact]
    public void OnlyABotTauntsTheHeroThatItHasKilledAndOnlyOnce()
    {
        Play();
        foreach (var killer in (string[])["Cy", "Bot1", "Bot1"])
            StagedEvents.Raise(events => events.OnCharacterDeath(ViewOf("Ben").EntityRef, ViewOf(killer).EntityRef, default));
        Assert.Equal([ViewOf("Bot1").SkinDataAsset!.SkinData.AITauntOnKill], _shown);
    }

    [Fact]
    public void BubblesStandAboveTheirHeroesButNeverInTheBannerOfKills()
    {
        Play();
        var banner = ((RectTransform)Objects.Find<KillNotificationManager>()!.Transform).ScreenRect;
        var (own, friend) = (Bubble("Ann"), Bubble("Ben"));
        Assert.Equal((false, false), (own.Overlaps(banner), friend.Overlaps(banner)));
        Assert.Equal(ViewOf("Ben").uiBar!.RectTransform.ScreenRect.Center.X, friend.Center.X, 1f);

        static Rect Bubble(string name) => ((RectTransform)ViewOf(name).uiBar!.emoteRenderer.text!.RectTransform.Parent!).ScreenRect;
    }

    private static HeroView ViewOf(string name) => Objects.FindAll<HeroView>().Single(hero => hero.Name == name);

    private static Character* CharacterOf(string name) => LockstepGame.Frame!.GetCharacter(ViewOf(name).EntityRef);

    private static void Do(params Action[] steps)
    {
        foreach (var step in steps)
        {
            step();
            Frames(4);
        }
    }

    private void Play()
    {
        GoOnline();
        Enter(Relay, "Ann", RelayTeam.Blue);
        (_friend, _foe) = (AddMember("Ben", RelayTeam.Blue), AddMember("Cy", RelayTeam.Red, "tracker-neon"));
        Starter.StartGame("7", true, false);
        ReportLoaded(_friend);
        ReportLoaded(_foe);
        Until(() => IsInMatch && State == GameState.Running, 40);
        Frames(4);
        Wheel.Listen(NotificationMessageManager.QueueMessage, message => _shown.Add(message.message), Engine.Until.Destroyed);
    }
}
