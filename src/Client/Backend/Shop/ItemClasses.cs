namespace Thornmaw.Client;

/// <summary>The classes of goods that can be equipped; they are the types of a loadout's items too.</summary>
public static class ItemClasses
{
    public const string Skin = "Skin";
    public const string Emote = "Emote";
    public const string Killstreak = "Killstreak";
    public const string LoadingScreen = "LoadingScreen";
}
