using Thornmaw.Client;
using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation;

namespace Thornmaw.Driver;

// Steps that all longer journeys through the game have in common.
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
            if (presses == 100)
                throw new TimeoutException($"Escape does not lead home from {PathOf(TopAt(Devices.ScreenSize / 2)?.Transform)}.");
            // Where Escape has nothing to go back to, a match or its report shows the way out.
            if (Array.Find([Find("Foot/Leave"), Find("Page/Continue")], static exit => exit is not null && IsOnTop(exit)) is { } exit)
                Click(exit);
            else
                Tap(Key.Escape);
        }
    }

    /// <summary>Waits for the report of the match that has just ended, until it has its rewards and can be left.</summary>
    public static void WaitForTheReport() => WaitFor(static () => Find("Page/Continue") is not null, 60);

    /// <summary>Waits until the rewards screen has shown all that it has.</summary>
    /// <returns>The button that closes it.</returns>
    public static Component WaitForRewards()
    {
        var rewards = MainRewardsScreenMediator.Instance!;
        WaitFor(() => rewards.ScreenIsVisible && rewards.View.inputPromptText.Value == "Close", 60);
        return rewards.View.continueButton;
    }

    /// <summary>Waits until the loading screen has gone and the heroes may move.</summary>
    public static void WaitUntilPlayBegins() =>
        WaitFor(static () => CharacterView.GetLockstepGameState() == GameState.Running && Find("Loading screen/Content") is null, 90);

    /// <summary>Lets the bots decide the match. The player walks up and down beside them, since only playing pays.</summary>
    public static void WaitForTheEnd(float seconds = 40 * 60)
    {
        WaitFor(static () =>
        {
            var (ahead, back) = Clock.Now % 4 < 2 ? (Key.W, Key.S) : (Key.S, Key.W);
            Devices.ReleaseKey(back);
            Devices.PressKey(ahead);
            return CharacterView.GetLockstepGameState() == GameState.Ended;
        }, seconds);
        Devices.ReleaseKey(Key.W);
        Devices.ReleaseKey(Key.S);
    }
}
