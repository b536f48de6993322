namespace Thornmaw.Services;

/// <summary>A player in the relay's eyes. The local one exists outside rooms too, with number -1.</summary>
public sealed class RelayPlayer
{
    internal RelayPlayer(int actorNumber, bool isLocal) => (ActorNumber, IsLocal) = (actorNumber, isLocal);

    public int ActorNumber { get; internal set; }
    public bool IsLocal { get; }
    public string UserId { get; set; } = "";
    public string Nickname { get; internal set; } = "";
    public RelayTeam Team { get; internal set; }

    /// <summary>The player has dropped out and may still come back.</summary>
    public bool IsInactive { get; internal set; }

    /// <summary>May be changed locally without telling anybody; see <see cref="RelayClient.SetPlayerProperties"/>.</summary>
    public PropertyTable CustomProperties { get; internal set; } = [];

    internal void Read(List<object?> value)
    {
        ActorNumber = (int)value[0]!;
        if (value[1] is string { Length: > 0 } user)
            UserId = user;
        (Nickname, Team, IsInactive) = ((string)value[2]!, (RelayTeam)(int)value[3]!, value[4] is false);
        CustomProperties = new((Dictionary<string, object?>)value[5]!);
    }
}
