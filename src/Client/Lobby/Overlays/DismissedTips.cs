using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Remembers which tips a player has skipped. They stay away until the player has made progress.</summary>
internal static class DismissedTips
{
    /// <param name="occasion">Describes the player's progress. The tip stays away until that changes.</param>
    public static void Add(string occasion, SceneObject tip) => Preferences.SetString(KeyOf(tip), occasion);

    public static bool Has(string occasion, SceneObject tip) => Preferences.GetString(KeyOf(tip)) == occasion;

    public static string OccasionOf(PlayerAccountData account) => $"{account.BackendId} {account.GamesPlayed}";

    private static string KeyOf(SceneObject tip) => $"Dismissed tip: {tip.Name}";
}
