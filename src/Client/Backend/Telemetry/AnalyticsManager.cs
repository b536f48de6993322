namespace Thornmaw.Client;

/// <summary>Counts things without the player's id, in the event log of the player's own server.</summary>
public static class AnalyticsManager
{
    public static void ReportRateApp(int stars) => CustomEvent("rate_app", "rate_app", stars);

    public static void ReportRateType(string type) => CustomEvent("rate_type", "rate_type", type);

    public static void CustomEvent(string eventName, string parameter, object? value) =>
        TelemetryService.Instance?.WriteTitleEvent(eventName, new Dictionary<string, object?> { [parameter] = value });
}
