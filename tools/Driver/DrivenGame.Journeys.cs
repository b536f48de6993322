using Thornmaw.Client;
using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation;

namespace Thornmaw.Driver;

// The stretches that every longer journey through the game has.
public abstract partial class DrivenGame
{
    /// <summary>Home is on the screen, and nothing lies over it.</summary>
    public static bool IsHome => Find("Next/Battle") is { } battle && IsOnTop(battle) && Popup is null;

    /// <summary>The name by which a friend is added, with its five digits.</summary>
    public static string FullNameOf(ServiceClient player) => Await(PromiseCloudScript.GetPlayerProfiles([player.Accounts.BackendId]))![0].DisplayName!;

    /// <summary>Goes back with Escape, step by step, as a player who has lost the way.</summary>
    /// <exception cref="TimeoutException">A screen does not let the player go.</exception>
    public static void GoHome()
    {
        for (var presses = 0; ; presses++)
        {
            Step(8);
            if (IsHome)
                return;
            if (presses == 60)
                throw new TimeoutException($"Escape does not lead home from {PathOf(TopAt(Devices.ScreenSize / 2)?.Transform)}.");
            Tap(Key.Escape);
        }
    }

    /// <summary>Waits until the loading screen has gone and the heroes may move.</summary>
    public static void WaitUntilPlayBegins() =>
        WaitFor(static () => CharacterView.GetLockstepGameState() == GameState.Running && Find("Loading screen/Content") is null, 90);

    /// <summary>Lets the bots decide the match. A held key keeps the player from being taken for absent.</summary>
    public static void WaitForTheEnd()
    {
        Devices.PressKey(Key.Space);
        WaitFor(static () => CharacterView.GetLockstepGameState() == GameState.Ended, 40 * 60);
        Devices.ReleaseKey(Key.Space);
    }
}
