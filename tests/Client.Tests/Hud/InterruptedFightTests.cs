using Thornmaw.Engine;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests.Hud;

/// <summary>Somebody to whom everything happens while something else is open, and who still sees what matters and finds the way on.</summary>
public sealed unsafe class InterruptedFightTests : PlayedMatch
{
    private static readonly (string Name, Action Open)[] Things =
    [
        ("nothing", static () => { }),
        ("settings", static () => Tap(Key.Escape)),
        ("keys and buttons", static () => OpenSettings("Keys/Control")),
        ("the question", static () => OpenSettings("Foot/Quit")),
        ("the map", static () => Tap(Key.M)),
        ("the scoreboard", static () => Tap(Key.Tab)),
        ("targets", static () => { Charge(); Tap(Key.R); }),
        ("upgrades", static () => Tap(Key.U)),
        ("an ability", static () => Devices.PressKey(Key.Q)),
        ("emotes", static () => Devices.PressKey(Key.T)),
        ("death", static () => Kill(Hero, Face(4, 0))),
    ];

    private static BrakkaUIView Hud => Objects.Find<BrakkaUIView>()!;

    private static bool IsAnythingOpen => FocusScope.Top is not null || EventSystem.IsModal || Hud.map.IsMapOpen || Hud.scoreboardManager.on
        || Hud.picker is { Host: not null } || Controls.InUpgradeMode;

    [Fact]
    public void WhateverIsOpenNewsIsSeenAndTheWayLeadsOn()
    {
        (string Name, Action Happen)[] news =
        [
            ("a popup", static () => Get<MessageManager>().ShowError("Not saved", "The disk is full.")),
            ("a gamepad", static () => Devices.Gamepads[0].Connect()),
            ("no gamepad", static () => Devices.Gamepads[0].Disconnect()),
            ("a lost connection", LoseConnection),
            ("death", static () => Kill(Hero, Face(4, 0))),
            ("return", static () => Hero->CharacterStatus.RespawnTimer = 0),
        ];
        (string Name, Action Happen, Action GoBack)[] ends =
        [
            ("being taken out", static () => StagedEvents.Raise(static events => events.OnPlayerAFKKicked(Hero->Player)), static () => Tap(Key.Escape)),
            ("victory", static () => Kill(Foe("nexus"), Hero), static () => Tap(GamepadButton.East)),
        ];
        foreach (var ((thing, open), (end, finish, goBack)) in from thing in Things from end in ends select (thing, end))
        {
            Open("pyro", "hunter-drone");
            Hero->AbilityStatus.AbilityLevels[1] = 0;
            foreach (var (what, happen) in news.Append((end, finish)))
            {
                open();
                Seconds(0.3f);
                happen();
                Seconds(what == end ? 2.5f : 0.5f);
                var cell = $"{what} while {thing} is open";
                Assert.True(ShowsWhatMatters(CameraController.instance!.FollowTarget), $"The camera looks elsewhere: {cell}.");
                Assert.True(!EventSystem.IsModal || HasSelectionInSight, $"What waits for an answer is covered: {cell}.");
                Devices.ReleaseKey(Key.Q);
                Devices.ReleaseKey(Key.T);
                Frames(2);
                if (Server.IsSilent)
                    FindConnection();
                for (var presses = 0; what != end && IsAnythingOpen; presses++)
                {
                    Assert.True(presses < 5, $"No way back: {cell}.");
                    goBack();
                }
            }
            if (!EventSystem.IsModal)
                continue;
            goBack();
            Until(static () => !LockstepGame.Running, 3, $"{end} while {thing} is open leads to the menu");
        }
    }

    private static bool ShowsWhatMatters(Transform? followed) =>
        CharacterView.GetLockstepGameState() == GameState.Ended ? followed == ViewOf(Foe("nexus")).Transform
        : Hero->CharacterStatus.IsDead ? followed?.GetComponent<HeroView>() is null or { IsDead: false }
        : followed == ViewHelper.localPlayerView!.Transform;

    private static void OpenSettings(string control)
    {
        Tap(Key.Escape);
        Click(control);
    }

    private void LoseConnection()
    {
        Server.IsSilent = true;
        BrakkaUIMediator.ConnectionLost.Invoke();
    }

    private void FindConnection()
    {
        Get<SeatReturn>().Cancel();
        Server.IsSilent = false;
        BrakkaUIMediator.ConnectionRegained.Invoke();
    }
}
