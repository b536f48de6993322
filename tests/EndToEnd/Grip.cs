using System.Numerics;
using Thornmaw.Client.Tests.Hud;
using Thornmaw.Engine;

namespace Thornmaw.EndToEnd;

/// <summary>The device with which a scripted player controls the game.</summary>
internal abstract class Grip
{
    public abstract void Walk(Vector2 way);

    /// <summary>Presses a control until <see cref="Release"/>.</summary>
    public abstract void Press(Control control);

    public abstract void Release();

    /// <summary>What a match is played with, as its key and as its button on the screen.</summary>
    public sealed record Control(Key Key, string Button)
    {
        public static readonly Control Attack = new(Key.Space, "Basic/Face");
        public static readonly Control First = new(Key.Q, "First/Face");
        public static readonly Control Second = new(Key.E, "Second/Face");
        public static readonly Control Killstreak = new(Key.R, "Killstreak/Face");
        public static readonly Control Upgrade = new(Key.U, "Growth/Announcement");
        public static readonly Control[] Upgrades =
            [new(Key.Digit1, "UpgradeBasic/Face"), new(Key.Digit2, "UpgradeFirst/Face"), new(Key.Digit3, "UpgradeSecond/Face")];
    }
}

internal sealed class Keyboard : Grip
{
    private readonly List<Key> _pressed = [];

    public override void Walk(Vector2 way)
    {
        Hold(Key.D, way.X > 0.38f);
        Hold(Key.A, way.X < -0.38f);
        Hold(Key.W, way.Y > 0.38f);
        Hold(Key.S, way.Y < -0.38f);

        static void Hold(Key key, bool held)
        {
            if (held)
                Devices.PressKey(key);
            else
                Devices.ReleaseKey(key);
        }
    }

    public override void Press(Control control)
    {
        Devices.PressKey(control.Key);
        _pressed.Add(control.Key);
    }

    public override void Release()
    {
        foreach (var key in _pressed)
            Devices.ReleaseKey(key);
        _pressed.Clear();
    }
}

/// <summary>The left thumb lies on the stick and trembles a little, the right one taps one button at a time.</summary>
internal sealed class Thumbs : Grip
{
    private const int Left = 1;
    private const int Right = 2;

    private static readonly Vector2 Rest = new(320, 300);

    private bool _lies;
    private bool _taps;
    private int _tremble;

    public override void Walk(Vector2 way)
    {
        Devices.SupportsTouch = true;
        if (!_lies)
            Devices.BeginTouch(Left, Rest);
        else
            Devices.MoveTouch(Left, Rest + way * 110 + new Vector2(_tremble++ % 3, 0));
        _lies = true;
    }

    public override void Press(Control control)
    {
        if (_taps)
            return;
        Devices.BeginTouch(Right, PlayedMatch.PlaceOf($"Abilities/{control.Button}"));
        _taps = true;
    }

    public override void Release()
    {
        if (_taps)
            Devices.EndTouch(Right);
        _taps = false;
    }
}
