namespace Thornmaw.Desktop;

/// <summary>The machine or the game's folder lacks what the game can't do without. The message tells the player.</summary>
public sealed class StartException(string message, bool wasShown = false) : Exception(message)
{
    /// <summary>The player has read the message in the window.</summary>
    public bool WasShown => wasShown;
}
