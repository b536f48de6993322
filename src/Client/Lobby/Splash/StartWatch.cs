using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>
/// Ends a start that can't come to its end. Whatever is thrown between the first picture and the home screen leaves a menu that
/// waits for ever or lacks a page: the game then closes and tells which file is missing or faulty.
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

    // From here on, a fault costs no more than what it stands in.
    private static void End() => IsUnderWay = false;

    private static void OnCaught(Exception fault)
    {
        // What has to do with the line has a popup of its own, and another try.
        if (IsUnderWay && fault is not (BackendErrorException or OperationCanceledException))
            Fail(fault);
    }
}
