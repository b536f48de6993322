namespace Thornmaw.Services;

/// <summary>What others see of a player.</summary>
internal static class Profiles
{
    /// <summary>Without constraints everything that is not private is shown.</summary>
    public static PlayerProfile Of(Account account, ProfileConstraints? show) => new()
    {
        PlayerId = account.Id,
        DisplayName = show is null or { ShowDisplayName: true } ? account.DisplayName : null,
        Created = show is null or { ShowCreated: true } ? account.Created : null,
        Locations = show is null or { ShowLocations: true } ? [] : null,
        Tags = show is null or { ShowTags: true } ? [] : null,
        Statistics = show is null or { ShowStatistics: true } ? StatisticsOf(account) : null,
    };

    public static List<StatisticValue> StatisticsOf(Account account) =>
        [.. account.Statistics.Select(pair => new StatisticValue { StatisticName = pair.Key, Value = pair.Value })];
}
