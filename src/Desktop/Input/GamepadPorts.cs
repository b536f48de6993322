using SDL;
using Thornmaw.Engine;
using static SDL.SDL3;
using Pad = Thornmaw.Engine.GamepadButton;
using PadAxis = Thornmaw.Engine.GamepadAxis;

namespace Thornmaw.Desktop;

/// <summary>Lets gamepads come, go and shake, and feeds what is done with them into <see cref="Devices"/>.</summary>
internal sealed unsafe class GamepadPorts
{
    /// <summary>How far a trigger has to be pulled to count as pressed: worn ones may rest half pressed.</summary>
    private const float TriggerThreshold = 0.6f;

    /// <summary>Longer than any shaking in the game. The engine ends it; this is the limit if it doesn't.</summary>
    private const uint LongestShakeMs = 2000;

    /// <summary>The engine's buttons in the order of SDL's.</summary>
    private static readonly Pad[] Buttons =
    [
        Pad.South, Pad.East, Pad.West, Pad.North, Pad.Select, Pad.Home, Pad.Start, Pad.LeftStick, Pad.RightStick,
        Pad.LeftShoulder, Pad.RightShoulder, Pad.Up, Pad.Down, Pad.Left, Pad.Right,
    ];

    private readonly SDL_Gamepad*[] _devices = new SDL_Gamepad*[Devices.MaximumPlayers];
    private readonly Shake[] _shakes = new Shake[Devices.MaximumPlayers];

    public GamepadPorts() => SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_GAMEPAD);

    public void Take(in SDL_Event happened)
    {
        switch (happened.Type)
        {
            case SDL_EventType.SDL_EVENT_GAMEPAD_ADDED:
                Open(happened.gdevice.which);
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_REMOVED when PortOf(happened.gdevice.which) is >= 0 and var port:
                Close(port);
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_REMAPPED when PortOf(happened.gdevice.which) is >= 0 and var port:
                Connect(port);
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_DOWN or SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_UP
                when PortOf(happened.gbutton.which) is >= 0 and var port && happened.gbutton.button < Buttons.Length:
                TakeButton(port, Buttons[happened.gbutton.button], happened.gbutton.down);
                break;
            // A gamepad that has just been pulled out reports its axes once more as they were at first, maybe with a pulled trigger.
            case SDL_EventType.SDL_EVENT_GAMEPAD_AXIS_MOTION
                when PortOf(happened.gaxis.which) is >= 0 and var port && SDL_GamepadConnected(_devices[port]):
                TakeAxis(port, (SDL_GamepadAxis)happened.gaxis.axis, happened.gaxis.value);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED:
                // While another window had the focus, no events of the gamepads arrived.
                for (var port = 0; port < _devices.Length; port++)
                    if (_devices[port] is not null)
                        ReadAll(port);
                break;
        }
    }

    /// <summary>Passes on how the engine lets the gamepads shake at this moment.</summary>
    public void Shake()
    {
        for (var port = 0; port < _devices.Length; port++)
        {
            var shake = Devices.Gamepads[port].Shake;
            if (_devices[port] is null || shake == _shakes[port])
                continue;
            _shakes[port] = shake;
            SDL_RumbleGamepad(_devices[port], Strength(shake.Heavy), Strength(shake.Light), LongestShakeMs);
        }

        static ushort Strength(float share) => (ushort)(Math.Clamp(share, 0, 1) * ushort.MaxValue);
    }

    private void TakeButton(int port, Pad button, bool isDown)
    {
        if (!isDown)
        {
            Devices.Gamepads[port].Release(button);
            return;
        }
        if (port > 0)
            MoveToFirst(port);
        Devices.Gamepads[0].Press(button);
    }

    private void TakeAxis(int port, SDL_GamepadAxis axis, short value)
    {
        if (axis == SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFT_TRIGGER)
            PullTrigger(PadAxis.LeftTrigger, Pad.LeftTrigger);
        else if (axis == SDL_GamepadAxis.SDL_GAMEPAD_AXIS_RIGHT_TRIGGER)
            PullTrigger(PadAxis.RightTrigger, Pad.RightTrigger);
        else
            ReadSticks(port);

        // By each event's own value: a trigger that was pulled for less than a frame is let go again by now.
        void PullTrigger(PadAxis trigger, Pad button)
        {
            var pad = Devices.Gamepads[port];
            pad.SetAxis(trigger, value / (float)short.MaxValue);
            if (pad.Axis(trigger) > TriggerThreshold)
                pad.Press(button);
            else
                pad.Release(button);
        }
    }

    private void Open(SDL_JoystickID id)
    {
        var port = PortOf(null);
        if (port < 0 || PortOf(id) >= 0 || SDL_OpenGamepad(id) is var device && device is null)
            return;
        _devices[port] = device;
        Connect(port);
    }

    private void Close(int port)
    {
        SDL_CloseGamepad(_devices[port]);
        _devices[port] = null;
        Devices.Gamepads[port].Disconnect();
    }

    /// <summary>Makes this gamepad the first: a player who picks up another one plays on with that.</summary>
    private void MoveToFirst(int port)
    {
        var formerFirst = _devices[0];
        _devices[0] = _devices[port];
        _devices[port] = formerFirst;
        Connect(0);
        if (_devices[port] is null)
            Devices.Gamepads[port].Disconnect();
        else
            Connect(port);
    }

    private void Connect(int port)
    {
        var device = _devices[port];
        Devices.Gamepads[port].Connect(SDL_GetGamepadName(device) ?? "", [.. Enumerable.Range(0, 4).Select(LetterOn)]);
        // Stops a shaking that was meant for another player.
        SDL_RumbleGamepad(device, 0, 0, 0);
        _shakes[port] = default;
        ReadAll(port);

        string LetterOn(int button) => SDL_GetGamepadButtonLabel(device, (SDL_GamepadButton)button) switch
        {
            SDL_GamepadButtonLabel.SDL_GAMEPAD_BUTTON_LABEL_A => "A",
            SDL_GamepadButtonLabel.SDL_GAMEPAD_BUTTON_LABEL_B => "B",
            SDL_GamepadButtonLabel.SDL_GAMEPAD_BUTTON_LABEL_X => "X",
            SDL_GamepadButtonLabel.SDL_GAMEPAD_BUTTON_LABEL_Y => "Y",
            SDL_GamepadButtonLabel.SDL_GAMEPAD_BUTTON_LABEL_CROSS => "Cross",
            SDL_GamepadButtonLabel.SDL_GAMEPAD_BUTTON_LABEL_CIRCLE => "Circle",
            SDL_GamepadButtonLabel.SDL_GAMEPAD_BUTTON_LABEL_SQUARE => "Square",
            SDL_GamepadButtonLabel.SDL_GAMEPAD_BUTTON_LABEL_TRIANGLE => "Triangle",
            _ => "",
        };
    }

    private void ReadAll(int port)
    {
        for (var button = 0; button < Buttons.Length; button++)
        {
            if (SDL_GetGamepadButton(_devices[port], (SDL_GamepadButton)button))
                Devices.Gamepads[port].Press(Buttons[button]);
            else
                Devices.Gamepads[port].Release(Buttons[button]);
        }
        ReadSticks(port);
        foreach (var trigger in new[] { SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFT_TRIGGER, SDL_GamepadAxis.SDL_GAMEPAD_AXIS_RIGHT_TRIGGER })
            TakeAxis(port, trigger, SDL_GetGamepadAxis(_devices[port], trigger));
    }

    private void ReadSticks(int port)
    {
        var device = _devices[port];
        var pad = Devices.Gamepads[port];
        // SDL counts from the top.
        pad.SetStick(right: false, new(Read(SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTX), -Read(SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTY)));
        pad.SetStick(right: true, new(Read(SDL_GamepadAxis.SDL_GAMEPAD_AXIS_RIGHTX), -Read(SDL_GamepadAxis.SDL_GAMEPAD_AXIS_RIGHTY)));

        float Read(SDL_GamepadAxis axis) => SDL_GetGamepadAxis(device, axis) / (float)short.MaxValue;
    }

    /// <param name="id">Null for a free port.</param>
    /// <returns>−1 if there is none.</returns>
    private int PortOf(SDL_JoystickID? id)
    {
        for (var port = 0; port < _devices.Length; port++)
            if (id is null ? _devices[port] is null : _devices[port] is not null && SDL_GetGamepadID(_devices[port]) == id)
                return port;
        return -1;
    }
}
