namespace Thornmaw.Client;

/// <summary>Writes anonymous events to the event log of the server that the player has chosen.</summary>
public static class AnalyticsManager
{
    public static void ReportRateApp(int stars) => CustomEvent("rate_app", "rate_app", stars);

    public static void ReportRateType(string type) => CustomEvent("rate_type", "rate_type", type);

    public static void CustomEvent(string eventName, string parameter, object? value) =>
        TelemetryService.Instance?.WriteTitleEvent(eventName, new Dictionary<string, object?> { [parameter] = value });
}
