namespace Thornmaw.Services;

/// <summary>What others see of a player.</summary>
internal static class Profiles
{
    public static PlayerProfile Of(Account account) => new()
    {
        PlayerId = account.Id,
        DisplayName = account.DisplayName,
        Created = account.Created,
        Locations = [],
        Tags = [],
        Statistics = StatisticsOf(account),
    };

    /// <summary>Without constraints everything is shown.</summary>
    public static PlayerProfile Limited(this PlayerProfile profile, ProfileConstraints? show) => show is null ? profile : new()
    {
        PlayerId = profile.PlayerId,
        DisplayName = show.ShowDisplayName ? profile.DisplayName : null,
        Created = show.ShowCreated ? profile.Created : null,
        Locations = show.ShowLocations ? profile.Locations : null,
        Tags = show.ShowTags ? profile.Tags : null,
        Statistics = show.ShowStatistics ? profile.Statistics : null,
    };

    public static List<StatisticValue> StatisticsOf(Account account) =>
        [.. account.Statistics.Select(pair => new StatisticValue { StatisticName = pair.Key, Value = pair.Value })];
}
