using System.Numerics;
using System.Text.RegularExpressions;
using Thornmaw.Client;
using Thornmaw.Engine;

namespace Thornmaw.EndToEnd;

/// <summary>
/// Knows nothing of the game and does only what the screen says: reads each text, presses the keys, buttons or pictures that it
/// names, walks to the light and turns the page.
/// </summary>
internal sealed partial class Newcomer(string device)
{
    private const float SecondsPerWord = 0.3f;
    private const float SecondsBetweenPresses = 0.5f;

    /// <summary>After this time, a text is followed again if the target that it marks still stands.</summary>
    private const float SecondsOfPatience = 6;

    private const float AttackDistance = 16;

    private static readonly Vector2 Thumb = new(300, 300);

    private readonly Queue<string> _named = new();
    private string _text = "";
    private double _readyAt;
    private Action? _release;
    private bool _isThumbDown;

    /// <summary>Lets a slow reader take the time; otherwise texts are read at a glance.</summary>
    public bool Reads { get; init; }

    /// <summary>Presses the attack key whenever a text names a special move or the killstreak.</summary>
    public bool OnlyAttacks { get; init; }

    public List<string> Texts { get; } = [];

    private static Gamepad Pad => Devices.Gamepads[0];

    /// <summary>Picks up the device, so that the first text is already written for it.</summary>
    public void PickUp()
    {
        if (device == "gamepad")
            Pad.Connect();
        Press(device == "gamepad" ? "pad/West" : device == "keys" ? "G" : null, new(960, 700));
    }

    /// <summary>Called once a frame.</summary>
    public void Act(CampaignUIManager screen)
    {
        if (_release != null)
        {
            _release();
            _release = null;
            return;
        }

        Read(screen.DescriptionText.GetComponent<Text>()!.Value);
        var isReady = Clock.Now >= _readyAt;
        Walk(isReady && GoalOf(screen) is { } goal ? WayTo(goal) : default);
        if (!isReady)
            return;
        if (Objects.Find<MiniMapCameraTap>() is { IsMapOpen: true } map && device != "gamepad")
            Tap(map.MapTransform.ScreenRect.At(map.WorldToNormalized(screen.KillTarget!.Position)));
        else if (PageButton(screen) is { } button)
            Press(device == "gamepad" ? "pad/South" : device == "keys" ? "Return" : null, ((RectTransform)button.Transform).ScreenRect.Center);
        else if (_named.TryDequeue(out var name))
            Press(device == "fingers" ? null : name, device == "fingers" ? PlaceOfPicture(name) : default);
        else if (screen.KillTarget!.SceneObject.ActiveSelf && Clock.Now > _readyAt + SecondsOfPatience)
            NoteControls(_text);
    }

    private void Read(string text)
    {
        if (text == _text)
            return;
        _text = text;
        Texts.Add(text);
        _readyAt = Clock.Now + (Reads ? text.Split(' ', '\n').Length * SecondsPerWord : 0.1);
        NoteControls(text);
    }

    private void NoteControls(string text)
    {
        _named.Clear();
        // How to walk is said once, and then the light says where.
        if (!text.StartsWith("Walk to the light", StringComparison.Ordinal))
        {
            foreach (var name in Controls().Matches(text).Select(static match => match.Groups["name"].Value))
                _named.Enqueue(OnlyAttacks && name is ("Q" or "E" or "R") ? "Space" : name);
        }
    }

    private static Component? PageButton(CampaignUIManager screen) => MainRewardsScreenMediator.Instance is { ScreenIsVisible: true } rewards
        ? rewards.View.continueButton
        : screen.SceneObject.GetComponentInChildren<Button>();

    /// <summary>The light, or what is marked and too far away to be attacked.</summary>
    private static Transform? GoalOf(CampaignUIManager screen) =>
        screen.MovementTarget is { SceneObject.ActiveSelf: true } light ? light.Transform
        : screen.KillTarget is { SceneObject.ActiveSelf: true } prey
            && Vector3.Distance(prey.Position, ViewHelper.localPlayerView!.Transform.Position) > AttackDistance ? prey
        : null;

    private static Vector2 WayTo(Transform goal)
    {
        var way = goal.Position - ViewHelper.localPlayerView!.Transform.Position;
        return Vector2.Normalize(new(way.X, way.Z));
    }

    /// <summary>The control that shows a picture and can be pressed. Of two, the later one lies on top.</summary>
    private static Vector2 PlaceOfPicture(string icon) => Objects.FindAll<Image>()
        .Where(image => image.Sprite == Resources.Load<Sprite>($"icons/{icon}") && CanvasGroup.AllowsInteraction(image.Transform))
        .Select(static image => image.SceneObject.GetComponentInParent<Selectable>())
        .OfType<Selectable>().Select(static control => ((RectTransform)control.Transform).ScreenRect.Center).LastOrDefault();

    private void Walk(Vector2 way)
    {
        if (device == "gamepad")
        {
            Pad.SetStick(false, way);
        }
        else if (device == "keys")
        {
            foreach (var (key, push) in new[] { (Key.D, way.X), (Key.A, -way.X), (Key.W, way.Y), (Key.S, -way.Y) })
                (push > 0.38f ? (Action<Key>)Devices.PressKey : Devices.ReleaseKey)(key);
        }
        else
        {
            if (way == default)
                Devices.EndTouch(1);
            else if (!_isThumbDown)
                Devices.BeginTouch(1, Thumb);
            else
                Devices.MoveTouch(1, Thumb + way * 100);
            _isThumbDown = way != default;
        }
    }

    private void Press(string? name, Vector2 place)
    {
        _readyAt = Clock.Now + SecondsBetweenPresses;
        if (name == null)
        {
            Tap(place);
        }
        else if (device == "gamepad")
        {
            var button = name switch
            {
                "LB" => GamepadButton.LeftShoulder,
                "RB" => GamepadButton.RightShoulder,
                _ => Enum.Parse<GamepadButton>(name["pad/".Length..])
            };
            Pad.Press(button);
            _release = () => Pad.Release(button);
        }
        else
        {
            var key = Enum.Parse<Key>(char.IsDigit(name[0]) ? $"Digit{name}" : name);
            Devices.PressKey(key);
            _release = () => Devices.ReleaseKey(key);
        }
    }

    private void Tap(Vector2 place)
    {
        _readyAt = Clock.Now + SecondsBetweenPresses;
        if (device == "fingers")
        {
            Devices.BeginTouch(2, place);
            _release = static () => Devices.EndTouch(2);
            return;
        }

        Devices.MoveMouse(place);
        Devices.PressMouse();
        _release = static () => Devices.ReleaseMouse();
    }

    [GeneratedRegex("<color=Gold><b>(?<name>[^<]+)</b>|<icon=(?<name>[^>]+)>")]
    private static partial Regex Controls();
}
