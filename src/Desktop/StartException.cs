namespace Thornmaw.Desktop;

/// <summary>The machine lacks what the game can't do without. The message tells the player.</summary>
public sealed class StartException(string message) : Exception(message);
