using System.Numerics;
using SDL;
using Thornmaw.Client;
using Thornmaw.Client.Tests.Hud;
using Thornmaw.Desktop;
using Thornmaw.Engine;
using Xunit;
using static SDL.SDL3;

namespace Thornmaw.EndToEnd;

/// <summary>A match in a real window, played by what the system reports of fingers, keys, mouse and gamepads.</summary>
public sealed unsafe class RealDevicesTests : PlayedMatch
{
    private readonly VirtualScreen _screen = new();
    private readonly GameWindow _window = new(Options.Parse(["--size", "1280x720", "--quality", "low"]));

    private static bool Walks => Hero->DynamicBody.Velocity.Magnitude > 1;

    private static bool Aims => Objects.FindAll<MobaPreviewCircle>().Exists(static circle => circle.preview!.Enabled);

    public override void Dispose()
    {
        _window.Dispose();
        _screen.Dispose();
        base.Dispose();
    }

    [Fact]
    public void TwoFingersWalkAndFightAtOnce()
    {
        Open("tracker");
        // No control answers before the player can have seen it.
        Play(30);
        Tap("Abilities/Growth/Announcement");
        Tap("Abilities/UpgradeFirst/Face");
        Until(static () => Hero->AbilityStatus.AbilityLevels[1] == 0, 1);
        Touch(SDL_EventType.SDL_EVENT_FINGER_DOWN, 1, new(200, 200));
        Play(2);
        Touch(SDL_EventType.SDL_EVENT_FINGER_MOTION, 1, new(280, 200));
        Play(20);
        var button = PlaceOf("Abilities/First/Face");
        Touch(SDL_EventType.SDL_EVENT_FINGER_DOWN, 2, button);
        Play(2);
        Touch(SDL_EventType.SDL_EVENT_FINGER_MOTION, 2, button - new Vector2(100, 0));
        Play(4);
        Assert.True(Walks && Aims);

        Touch(SDL_EventType.SDL_EVENT_FINGER_DOWN, 3, new(640, 500));
        Play(4);
        Assert.Equal([1, 2, 3], Devices.Touches.Select(static touch => touch.FingerId));
        Touch(SDL_EventType.SDL_EVENT_FINGER_UP, 3, new(640, 500));
        Play(10);
        Assert.True(Walks && Aims);

        Touch(SDL_EventType.SDL_EVENT_FINGER_CANCELED, 1, new(280, 200));
        Play(30);
        Assert.True(!Walks && Aims);
        Touch(SDL_EventType.SDL_EVENT_FINGER_UP, 2, button - new Vector2(100, 0));
        Play(10);
        Assert.True(!Aims && NewestArea() is not null);
        Assert.Empty(Devices.Touches);

        void Tap(string path)
        {
            Touch(SDL_EventType.SDL_EVENT_FINGER_DOWN, 2, PlaceOf(path));
            Play(3);
            Touch(SDL_EventType.SDL_EVENT_FINGER_UP, 2, PlaceOf(path));
            Play(30);
        }
    }

    [Fact]
    public void AGamepadPlaysShakesAndCanBePulledOutAndPutBack()
    {
        Open("tracker");
        using (var pad = new VirtualGamepad())
        {
            // The first that the system hears of this trigger is that it's pulled. When the gamepad goes, it reports that once more.
            Play(4);
            pad.Push(SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFT_TRIGGER, 1);
            Steer(pad);
            pad.Push(SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFT_TRIGGER, -1);
            Assert.Equal(ControllerType.Joystick, Devices.LastController);
            Kill(Hero, Face(2, 0));
            Play(10);
            Assert.True(pad.StrongestShake > 20_000, $"{pad.StrongestShake}");
        }
        Play(1);
        Assert.False(Devices.Gamepads[0].IsConnected || Devices.Gamepads[0].WentDown(GamepadButton.LeftTrigger));
        Until(static () => !Hero->CharacterStatus.IsDead, 60);
        Play(30);
        Assert.False(Walks);

        using var other = new VirtualGamepad();
        Steer(other);
        other.Push(SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTX, 0);
        Play(30);
        Assert.False(Walks);

        // A player who picks up another gamepad plays on with that.
        using var third = new VirtualGamepad();
        Play(4);
        third.Hold(SDL_GamepadButton.SDL_GAMEPAD_BUTTON_EAST, true);
        Steer(third);
    }

    [Fact]
    public void APressShorterThanAFrameCountsOnce()
    {
        using var pad = new VirtualGamepad();
        Play(2);
        var (clicks, keys, pulls) = (0, 0, 0);
        Click(SDLButton.SDL_BUTTON_RIGHT, new(300, 200));
        Type(SDL_Scancode.SDL_SCANCODE_M);
        pad.Push(SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFT_TRIGGER, 1);
        SDL_UpdateJoysticks();
        pad.Push(SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFT_TRIGGER, -1);
        for (var frame = 0; frame < 5; frame++)
        {
            Play(1);
            clicks += Devices.MouseDown(1) ? 1 : 0;
            keys += Devices.KeyDown(Key.M) ? 1 : 0;
            pulls += Devices.Gamepads[0].WentDown(GamepadButton.LeftTrigger) ? 1 : 0;
        }
        Assert.Equal((1, 1, 1, new Vector2(300, 200)), (clicks, keys, pulls, Devices.MousePosition));
        Assert.False(Devices.AnyHeld);
    }

    [Fact]
    public void WhatIsHeldWhileAnotherWindowTakesTheFocusIsLetGo()
    {
        Report(new() { key = new() { type = SDL_EventType.SDL_EVENT_KEY_DOWN, scancode = SDL_Scancode.SDL_SCANCODE_D } });
        Touch(SDL_EventType.SDL_EVENT_FINGER_DOWN, 1, new(200, 200));
        Play(2);
        Assert.True(Devices.KeyHeld(Key.D));

        Report(new() { window = new() { type = SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST } });
        Play(1);
        Assert.False(Devices.KeyHeld(Key.D) || Application.HasFocus);
        Assert.Equal(TouchPhase.Cancelled, Devices.Touches.Single().Phase);
    }

    /// <summary>Steps the game, with the devices as the window reports them.</summary>
    private void Play(int frames)
    {
        for (var i = 0; i < frames; i++)
        {
            _window.ReadDevices();
            Frames(1);
        }
    }

    private void Steer(VirtualGamepad pad)
    {
        Play(4);
        pad.Push(SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTX, 1);
        Play(20);
        Assert.True(Walks);
        Assert.True(Hero->DynamicBody.Velocity.X > 1);
    }

    private static void Touch(SDL_EventType type, int finger, Vector2 place) => Report(new()
    {
        tfinger = new()
        {
            type = type,
            fingerID = (SDL_FingerID)finger,
            x = place.X / Devices.ScreenSize.X,
            y = 1 - place.Y / Devices.ScreenSize.Y,
        },
    });

    private static void Click(SDLButton button, Vector2 place)
    {
        foreach (var type in (ReadOnlySpan<SDL_EventType>)[SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP])
            Report(new() { button = new() { type = type, button = (byte)button, x = place.X, y = Devices.ScreenSize.Y - 1 - place.Y } });
    }

    private static void Type(SDL_Scancode key)
    {
        foreach (var type in (ReadOnlySpan<SDL_EventType>)[SDL_EventType.SDL_EVENT_KEY_DOWN, SDL_EventType.SDL_EVENT_KEY_UP])
            Report(new() { key = new() { type = type, scancode = key } });
    }

    private static void Report(SDL_Event happened) => SDL_PushEvent(&happened);
}
