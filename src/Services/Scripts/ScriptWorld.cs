namespace Thornmaw.Services;

/// <summary>What the scripts work with.</summary>
internal sealed record ScriptWorld(
    ServiceCore Core,
    AccountBook Book,
    Treasury Treasury,
    ServerContent Content,
    DatabaseServer Database,
    SeasonCalendar Calendar,
    TimeProvider Time,
    Func<int> DrawSeed,
    Func<string, string, InfoRequestParameters, InfoResultPayload> PayloadOf)
{
    public double NowMilliseconds => Time.GetUtcNow().ToUnixTimeMilliseconds();

    public int Season => Calendar.Season;
}
