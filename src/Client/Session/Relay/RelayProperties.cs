using System.Diagnostics.CodeAnalysis;
using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Typed readers of room and player properties. A missing key gives a warning and the default; a value of another type throws.</summary>
public static class RelayProperties
{
    public static T? GetProperty<T>(this RelayRoom room, object key)
    {
        if (!room.TryGetProperty<T>(key, out var value))
            Log.Warning($"Relay Room {room.Name} has no CustomProperty'{key}', returning default({value}).");
        return value;
    }

    public static bool TryGetProperty<T>(this RelayRoom room, object key, [NotNullWhen(true)] out T? value) =>
        TryRead(room.CustomProperties, key, out value);

    public static T? GetProperty<T>(this RelayPlayer player, object key)
    {
        if (!TryRead<T>(player.CustomProperties, key, out var value))
            Log.Warning($"RelayPlayer {player.ActorNumber} has no CustomProperty'{key}', returning default({value}).");
        return value;
    }

    /// <param name="found">The players are appended to this list if one is given.</param>
    public static List<RelayPlayer> GetPlayersByProperty(this RelayRoom room, string key, object target, List<RelayPlayer>? found = null)
    {
        found ??= [];
        found.AddRange(room.Players.Where(player => target.Equals(player.CustomProperties.GetValueOrDefault(key))));
        return found;
    }

    /// <summary>The players on a team, by actor number: no spectators, and nobody who has dropped out.</summary>
    public static IEnumerable<RelayPlayer> Competitors(this RelayRoom room) =>
        room.Players.Where(static player => !player.IsInactive && player.Team != RelayTeam.None);

    private static bool TryRead<T>(PropertyTable table, object key, [NotNullWhen(true)] out T? value)
    {
        var stored = table.GetValueOrDefault(key.ToString()!);
        value = stored is null ? default : (T)stored;
        return stored is not null;
    }
}
