namespace Thornmaw.Services;

/// <summary>A match that can earn something, from its start until the server has seen how it ended.</summary>
/// <param name="RoomName">What the players' histories and replays know it by.</param>
/// <param name="BotRating">The bots are as strong as players of this rating.</param>
/// <param name="Names">What each seat is called.</param>
internal sealed record RefereedMatch(
    MatchExchange Exchange, MatchPlayback Playback, string RoomName, int Tier, int BotRating, IReadOnlyList<SeatHolder> Humans, IReadOnlyList<string> Names)
{
    public string Id => Exchange.Id;

    /// <summary>What players have done that their accounts don't know yet.</summary>
    public List<Deed> Unbooked { get; } = [];

    /// <summary>Null while the match runs.</summary>
    public MatchOutcome? Outcome { get; set; }

    /// <summary>The server has looked at the match for the last time, whether it came to its end or not.</summary>
    public bool IsClosed { get; set; }

    /// <summary>Up to here the server has seen what happened.</summary>
    public int SeenTick { get; set; }

    /// <summary>Up to here the accounts have been given what happened.</summary>
    public int BookedTick { get; set; }

    /// <summary>The accounts could not be written last time.</summary>
    public bool IsStuck { get; set; }
}

/// <summary>The account that plays a seat, with its rating at the start.</summary>
internal sealed record SeatHolder(int Seat, string Account, int Rating);
