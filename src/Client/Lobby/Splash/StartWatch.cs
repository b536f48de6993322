using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>
/// Closes the game if it can't finish starting. An exception between the first picture and the home screen would leave a menu
/// that waits for ever or lacks a page, so the game tells which file is missing or faulty, and quits.
/// </summary>
public static class StartWatch
{
    static StartWatch()
    {
        Log.Caught += OnCaught;
        GameLoop.WasReset += End;
    }

    public static bool IsUnderWay { get; private set; }

    /// <summary>To be called before the first scene is loaded.</summary>
    public static void Begin()
    {
        IsUnderWay = true;
        LobbyScene.onMainMenu.AddListener(End);
    }

    public static void Fail(Exception fault) => Application.Fail(
        $"{fault.Message}\n\nA file of the game is missing or faulty. Unpack the game once more, or undo the last change in its folder 'assets'.");

    // Once the home screen shows, a fault affects only the part of the game in which it occurs.
    private static void End() => IsUnderWay = false;

    private static void OnCaught(Exception fault)
    {
        // Problems with the connection have a popup of their own, which offers another try.
        if (IsUnderWay && fault is not (BackendErrorException or OperationCanceledException))
            Fail(fault);
    }
}
