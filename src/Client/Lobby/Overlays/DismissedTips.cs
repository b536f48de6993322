using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The tips that a player has passed over. They don't come back after the next start, but may with the next battle.</summary>
internal static class DismissedTips
{
    private const string Key = "DismissedTips";

    /// <param name="occasion">Where the player stands; other tips were dismissed at earlier ones, and are forgotten.</param>
    public static void Add(string occasion, SceneObject tip) => Preferences.SetString(Key, string.Join(';', [occasion, .. Of(occasion), tip.Name]));

    public static bool Has(string occasion, SceneObject tip) => Of(occasion).Contains(tip.Name);

    public static string OccasionOf(PlayerAccountData account) => $"{account.BackendId} {account.GamesPlayed}";

    private static string[] Of(string occasion) =>
        Preferences.GetString(Key).Split(';') is [var stored, .. var tips] && stored == occasion ? tips : [];
}
