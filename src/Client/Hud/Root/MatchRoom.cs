using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>
/// What the relay room knew when the match began. By its end, players may have left the room and this machine may have lost it.
/// </summary>
public sealed class MatchRoom : Behaviour
{
    private readonly Dictionary<int, Member> _members = [];

    /// <summary>Empty for a match without a room.</summary>
    public string RoomName { get; private set; } = "";

    /// <summary>The rating that the room's bots are given.</summary>
    public int Rating { get; private set; }

    public int Tier { get; private set; }
    public object? GameSeed { get; private set; }
    public bool HasChosenSkin { get; private set; }

    /// <summary>The server rates and rewards only what a player has played in one of its rooms, missions aside.</summary>
    public bool IsCounted => RoomName != "" && !LockstepGame.WatchingMatch && LockstepGame.RuntimeConfig is { isCampaignEnabled: false };

    /// <summary>The human player who began the match in this seat, if any.</summary>
    public Member? MemberIn(PlayerRef seat) => _members.GetValueOrDefault(seat);

    protected override void OnFrame()
    {
        if (LockstepGame.RuntimeConfig is not { } config || LockstepGame.LockstepPlayerToRelayPlayer is not { } playerIn)
            return;
        Enabled = false;
        if (MatchServices.Relay is not { CurrentRoom: { } room } relay)
            return;
        RoomName = room.Name;
        Rating = room.CustomProperties.GetValueOrDefault(RoomKeys.Rating) as int? ?? 0;
        Tier = room.CustomProperties.GetValueOrDefault(RoomKeys.Tier) as int? ?? 0;
        GameSeed = room.CustomProperties.GetValueOrDefault("GameSeed");
        HasChosenSkin = relay.LocalPlayer.CustomProperties.ContainsKey(PlayerKeys.Skin);
        for (var seat = 0; seat < config.MaxPlayers; seat++)
        {
            if (playerIn(seat) is { CustomProperties: var properties } player)
            {
                var backendId = properties.GetValueOrDefault(PlayerKeys.BackendId) as string ?? "";
                _members[seat] = new(backendId, player.Nickname, properties.GetValueOrDefault(PlayerKeys.Rating) as int? ?? 0);
            }
        }
    }

    /// <summary>What the room knew of a human player.</summary>
    public sealed record Member(string BackendId, string Nickname, int Rating);
}
