using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>A bot, in the form in which the clients of a match exchange it.</summary>
public sealed class MockRelayPlayer
{
    public string Id = Guid.NewGuid().ToString();
    public string Username = "";

    /// <summary>The skin's item id in the catalogue.</summary>
    public string Skin = "";

    public RelayTeam Team;
    public string? Killstreak;
    public int Level;
    public PlayerStats? Stats;

    public static string WriteList(IEnumerable<MockRelayPlayer> bots) => Json.Write(bots);

    /// <summary>A text that is missing, or is no list of bots, gives an empty list.</summary>
    public static List<MockRelayPlayer> ReadList(string? json)
    {
        try
        {
            return [.. (Json.Read<List<MockRelayPlayer?>>(json ?? "null") ?? []).OfType<MockRelayPlayer>()];
        }
        catch (FormatException)
        {
            return [];
        }
    }
}
