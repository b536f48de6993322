namespace Thornmaw.Services;

/// <summary>A player's seat in a room. It outlives a lost connection for a while.</summary>
internal sealed class RoomMember(int actor, string account)
{
    /// <summary>From 1, never given twice in a room.</summary>
    public int Actor { get; } = actor;

    public string Account { get; } = account;
    public string Nickname { get; set; } = "";
    public PropertyTable Properties { get; set; } = [];
    public RelayTeam Team { get; set; }

    /// <summary>Missing while the player is away.</summary>
    public Visitor? Visitor { get; set; }

    /// <summary>When the connection was lost, as a timestamp.</summary>
    public long AwaySince { get; set; }

    public bool HasBeenAway => AwaySince != 0;

    /// <summary>When the player first came in, as a timestamp. Coming back gives nobody more time to get ready.</summary>
    public long HereSince { get; set; }

    /// <summary>How often the member was the master and didn't start the match in time.</summary>
    public int TimesTooSlow { get; set; }

    public bool IsActive => Visitor is not null;

    public bool IsSpectator => Properties.GetValueOrDefault(PlayerKeys.Spectator) is true;

    /// <summary>The skin that the player asks for; it need not be owned, nor exist.</summary>
    public string? Skin => Properties.GetValueOrDefault(PlayerKeys.Skin) as string;

    /// <summary>The killstreak that the player asks for.</summary>
    public string? Killstreak => Properties.GetValueOrDefault(PlayerKeys.Killstreak) as string;

    public bool IsReady => Team != RelayTeam.None && Properties.ContainsKey(PlayerKeys.IsReady);

    /// <summary>The member as a change would leave it.</summary>
    public RoomMember With(RelayTeam? team = null, PropertyTable? properties = null, string? nickname = null) =>
        new(Actor, Account) { Team = team ?? Team, Properties = properties ?? Properties, Nickname = nickname ?? Nickname };

    public MemberState ToState(bool withAccount) => new(Actor, withAccount ? Account : "", Nickname, Team, IsActive, Properties);
}
