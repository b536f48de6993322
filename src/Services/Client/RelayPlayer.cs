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

    internal void Read(MemberState state)
    {
        (ActorNumber, Nickname, Team, IsInactive, CustomProperties) = (state.Actor, state.Nickname, state.Team, !state.IsActive, state.Properties);
        if (state.Account.Length > 0)
            UserId = state.Account;
    }
}
