using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Reads records from the maps that the realtime database delivers. A missing key or a wrong type is a <see cref="FormatException"/>.</summary>
public static class DatabaseEntry
{
    public static Challenge ToChallenge(IReadOnlyDictionary<string, object?> entry) => new()
    {
        ChallengeDescription = entry.Required<string>("ChallengeDescription"),
        Key = entry.Required<string>("Key"),
        KeyMax = entry.Integer("KeyMax"),
        RewardAmount = entry.Integer("RewardAmount"),
        RewardType = entry.Required<string>("RewardType"),
        Season = entry.Integer("Season"),
        SingleMatch = entry.Required<bool>("SingleMatch"),
        Type = entry.Required<string>("Type"),
        Week = entry.Integer("Week"),
    };

    public static ChallengeProgress ToChallengeProgress(IReadOnlyDictionary<string, object?> entry) => new()
    {
        Amount = entry.Integer("Amount"),
        Key = entry.Required<string>("Key"),
        Season = entry.Integer("Season"),
        SingleMatch = entry.Required<bool>("SingleMatch"),
        Success = entry.Required<bool>("Success"),
        Granted = entry.Required<bool>("Granted"),
        Type = entry.Required<string>("Type"),
        Week = entry.Integer("Week"),
    };

    internal static T Read<T>(this DataSnapshot node, Func<IReadOnlyDictionary<string, object?>, T> read) =>
        read(node.Value as IReadOnlyDictionary<string, object?> ?? throw new FormatException($"The entry '{node.Key}' is no record."));

    /// <summary>All records below a node, in order; none when the node does not exist.</summary>
    internal static List<T> ReadAll<T>(this DataSnapshot list, Func<IReadOnlyDictionary<string, object?>, T> read) =>
        [.. list.Children.Select(child => child.Read(read))];

    internal static T Required<T>(this IReadOnlyDictionary<string, object?> entry, string key) =>
        entry.GetValueOrDefault(key) is T value ? value : throw new FormatException($"An entry's '{key}' is missing or no {typeof(T).Name}.");

    internal static int Integer(this IReadOnlyDictionary<string, object?> entry, string key) => entry.GetValueOrDefault(key) switch
    {
        int number => number,
        double number => (int)number,
        _ => (int)entry.Required<long>(key),
    };
}
