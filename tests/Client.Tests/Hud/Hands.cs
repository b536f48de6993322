using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client.Tests.Hud;

/// <summary>The ways to control the game. Each subclass does the same things with another device.</summary>
public abstract class Hands
{
    public static Hands Of(string kind) => kind switch
    {
        "keys and mouse" => new KeysAndMouse(),
        "gamepad" => new Pad(),
        _ => new Fingers(),
    };

    public abstract void Walk(Vector2 way);
    public abstract void Stop();
    public abstract void Attack();
    public abstract void LearnFirstAbility();

    /// <summary>Holds the first ability and aims, as a share of its range.</summary>
    public abstract void Aim(Vector2 aim, float range);

    /// <summary>Moves the aim of the ability that is held, and waits for no frame.</summary>
    public abstract void MoveAim(Vector2 aim, float range);

    public abstract void Fire();
    public abstract void Cancel();
    public abstract void TapFirstAbility();
    public abstract void PressKillstreak();

    /// <summary>Chooses a point on the right half of the open map.</summary>
    public abstract void ChooseOnMap();

    public abstract void ChooseTarget();

    private static RectTransform Map => Objects.Find<MiniMapCameraTap>()!.MapTransform;

    private static RectTransform FirstTarget =>
        Objects.FindAll<DiscreteTargetUIButton>().Find(static target => target.Host?.IsInteractible == true)!.GetComponent<RectTransform>()!;

    private sealed class KeysAndMouse : Hands
    {
        public override void Walk(Vector2 way)
        {
            if (way.X > 0)
                Devices.PressKey(Key.D);
            if (way.Y > 0)
                Devices.PressKey(Key.W);
        }

        public override void Stop()
        {
            Devices.ReleaseKey(Key.D);
            Devices.ReleaseKey(Key.W);
        }

        public override void Attack() => PlayedMatch.Tap(Key.Space);

        public override void LearnFirstAbility()
        {
            PlayedMatch.Tap(Key.U);
            PlayedMatch.Tap(Key.Digit2);
        }

        public override void Aim(Vector2 aim, float range)
        {
            Devices.PressKey(Key.Q);
            PlayedMatch.Seconds(0.3f);
            MoveAim(aim, range);
            PlayedMatch.Frames(3);
        }

        public override void MoveAim(Vector2 aim, float range) => Devices.MoveMouse(PlayedMatch.ScreenPointOf(aim * range));

        public override void Fire() => Devices.ReleaseKey(Key.Q);

        public override void Cancel()
        {
            Devices.PressMouse(1);
            PlayedMatch.Frames(2);
            Devices.ReleaseMouse(1);
            Devices.ReleaseKey(Key.Q);
        }

        public override void TapFirstAbility() => PlayedMatch.Tap(Key.Q);

        public override void PressKillstreak() => PlayedMatch.Tap(Key.R);

        public override void ChooseOnMap() => Click(Map.ScreenRect.At(new(0.75f, 0.5f)));

        public override void ChooseTarget() => Click(FirstTarget.ScreenRect.Center);

        private static void Click(Vector2 place)
        {
            Devices.MoveMouse(place);
            PlayedMatch.Frames(2);
            Devices.PressMouse();
            PlayedMatch.Frames(2);
            Devices.ReleaseMouse();
        }
    }

    private sealed class Pad : Hands
    {
        private static Gamepad Gamepad => Devices.Gamepads[0];

        public Pad() => Gamepad.Connect();

        public override void Walk(Vector2 way) => Gamepad.SetStick(false, way);

        public override void Stop() => Gamepad.SetStick(false, default);

        public override void Attack() => PlayedMatch.Tap(GamepadButton.South);

        public override void LearnFirstAbility()
        {
            PlayedMatch.Tap(GamepadButton.Up);
            PlayedMatch.Tap(GamepadButton.LeftShoulder);
        }

        public override void Aim(Vector2 aim, float range)
        {
            Gamepad.Press(GamepadButton.LeftShoulder);
            PlayedMatch.Frames(3);
            MoveAim(aim, range);
            PlayedMatch.Frames(3);
        }

        public override void MoveAim(Vector2 aim, float range) => Gamepad.SetStick(true, aim);

        public override void Fire()
        {
            Gamepad.Release(GamepadButton.LeftShoulder);
            PlayedMatch.Frames(1);
            Gamepad.SetStick(true, default);
        }

        public override void Cancel()
        {
            PlayedMatch.Tap(GamepadButton.East);
            Fire();
        }

        public override void TapFirstAbility() => PlayedMatch.Tap(GamepadButton.LeftShoulder);

        public override void PressKillstreak() => PlayedMatch.Tap(GamepadButton.North);

        public override void ChooseOnMap()
        {
            Gamepad.SetStick(true, Vector2.UnitX);
            PlayedMatch.Seconds(0.4f);
            Gamepad.SetStick(true, default);
            PlayedMatch.Frames(1);
            Gamepad.Press(GamepadButton.South);
            PlayedMatch.Frames(1);
            Gamepad.Release(GamepadButton.South);
        }

        public override void ChooseTarget()
        {
            Gamepad.Press(GamepadButton.South);
            PlayedMatch.Frames(1);
            Gamepad.Release(GamepadButton.South);
        }
    }

    /// <summary>The left thumb walks, the right one fights, both at once.</summary>
    private sealed class Fingers : Hands
    {
        private const string First = "Abilities/First/Face";

        public Fingers() => Devices.SupportsTouch = true;

        public override void Walk(Vector2 way)
        {
            Devices.BeginTouch(1, new(300, 300));
            PlayedMatch.Frames(2);
            Devices.MoveTouch(1, new Vector2(300, 300) + way * 100);
        }

        public override void Stop() => Devices.EndTouch(1);

        public override void Attack() => Tap("Abilities/Basic/Face");

        public override void LearnFirstAbility()
        {
            Tap("Abilities/Growth/Announcement");
            Tap("Abilities/UpgradeFirst/Face");
            // A tap on the ability that comes sooner would count as the second tap on its upgrade.
            PlayedMatch.Seconds(0.4f);
        }

        public override void Aim(Vector2 aim, float range)
        {
            var button = PlayedMatch.PlaceOf(First);
            Devices.BeginTouch(2, button);
            PlayedMatch.Frames(2);
            // Far out and back: only a long drag takes the aim into the player's own hand.
            Devices.MoveTouch(2, button + new Vector2(-120, 0));
            PlayedMatch.Frames(2);
            MoveAim(aim, range);
            PlayedMatch.Frames(3);
        }

        public override void MoveAim(Vector2 aim, float range)
        {
            var pad = ((RectTransform)PlayedMatch.Controls.Transform.Find("Abilities/AimPad")!).ScreenRect;
            Devices.MoveTouch(2, pad.Center + aim * pad.Size / 2);
        }

        public override void Fire() => Devices.EndTouch(2);

        public override void Cancel()
        {
            Devices.MoveTouch(2, PlayedMatch.PlaceOf("Abilities/Cancel"));
            PlayedMatch.Frames(2);
            Devices.EndTouch(2);
        }

        public override void TapFirstAbility() => Tap(First);

        public override void PressKillstreak() => Tap("Abilities/Killstreak/Face");

        public override void ChooseOnMap() => Tap(Map.ScreenRect.At(new(0.75f, 0.5f)));

        public override void ChooseTarget() => Tap(FirstTarget.ScreenRect.Center);

        private static void Tap(string path) => Tap(PlayedMatch.PlaceOf(path));

        private static void Tap(Vector2 place)
        {
            Devices.BeginTouch(2, place);
            PlayedMatch.Frames(3);
            Devices.EndTouch(2);
            PlayedMatch.Frames(2);
        }
    }
}
