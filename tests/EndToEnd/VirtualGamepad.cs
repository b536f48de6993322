using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Thornmaw.EndToEnd;

/// <summary>A gamepad that the system's library takes for a real one.</summary>
internal sealed unsafe class VirtualGamepad : IDisposable
{
    // Static, because the library's callback carries no object.
    private static int _strongestShake;

    private readonly SDL_JoystickID _id;
    private readonly SDL_Joystick* _stick;

    public VirtualGamepad()
    {
        var description = new SDL_VirtualJoystickDesc
        {
            version = (uint)sizeof(SDL_VirtualJoystickDesc),
            type = (ushort)SDL_JoystickType.SDL_JOYSTICK_TYPE_GAMEPAD,
            naxes = (ushort)SDL_GamepadAxis.SDL_GAMEPAD_AXIS_COUNT,
            nbuttons = 15,
            Rumble = &OnRumble,
        };
        _id = SDL_AttachVirtualJoystick(&description);
        _stick = SDL_OpenJoystick(_id);
        _strongestShake = 0;
    }

    /// <summary>From 0 to 65535, since it was plugged in.</summary>
    public int StrongestShake => _strongestShake;

    public void Push(SDL_GamepadAxis axis, float value) => SDL_SetJoystickVirtualAxis(_stick, (int)axis, (short)(value * short.MaxValue));

    public void Hold(SDL_GamepadButton button, bool down) => SDL_SetJoystickVirtualButton(_stick, (int)button, down);

    public void Dispose()
    {
        SDL_CloseJoystick(_stick);
        SDL_DetachVirtualJoystick(_id);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool OnRumble(nint user, ushort heavy, ushort light)
    {
        _strongestShake = Math.Max(_strongestShake, Math.Max(heavy, light));
        return true;
    }
}
