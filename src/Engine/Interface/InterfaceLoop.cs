namespace Thornmaw.Engine;

/// <summary>What the interface does in each frame of the game.</summary>
internal static class InterfaceLoop
{
    /// <summary>Runs before any other code of the frame, which then sees what players have just done.</summary>
    public static void BeginFrame() => EventSystem.Current?.Process();

    /// <summary>Runs when everything else has moved: what is drawn next has its final place.</summary>
    public static void EndFrame(float seconds)
    {
        Fades.Step(seconds);
        LayoutRebuilder.Update();
    }

    public static void Reset()
    {
        EventSystem.Reset();
        Canvases.Reset();
        LayoutRebuilder.Reset();
        Fades.Reset();
        FocusScope.Reset();
        Text.Reset();
    }
}
