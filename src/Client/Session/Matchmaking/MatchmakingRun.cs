using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>The state of one attempt to enter a match. Each attempt gets a new object, so that nothing carries over.</summary>
internal sealed class MatchmakingRun
{
    public RozarozirState State = RozarozirState.Null;
    public bool IsSpectator;

    /// <summary>Once set, answers that still arrive are ignored.</summary>
    public bool IsOver;

    public DatabaseReference? Entry;

    public DatabaseReference? Group;
    public DataSnapshot? GroupState;
    public string? GroupId;
    public string? Seat;
    public List<MockRelayPlayer> GroupBots = [];
    public bool IsSquadMode;
    public float GroupSeconds;
    public int WrittenGroupCounter = -1;
    public (string Seat, string Name)? WrittenName;
    public (string Seat, string Skin)? WrittenSkin;

    public DatabaseReference? GameEntry;
    public DatabaseReference? Game;
    public string? GameId;

    /// <summary>The key of the player's own group among the groups of the game.</summary>
    public string? GroupKey;

    public bool SkipsGameMatching;
    public bool HasFiredHasGame;
    public bool HasWrittenGroupBots;
    public float GameSeconds;
    public int WrittenGameCounter = -1;

    /// <summary>The popup that tells a spectator what is going on. It closes with the run.</summary>
    public SceneObject? Notice;

    public Routine? Joining;
    public RelayTeam Team;

    /// <summary>The humans of the game by player id, without those who have been seen to leave.</summary>
    public Dictionary<string, RelayTeam> Expected = [];

    /// <summary>The bots that the game's groups have chosen for themselves.</summary>
    public List<MockRelayPlayer> GatheredBots = [];

    public bool IsInRoom;
    public float SecondsInRoom;

    /// <summary>Seconds for which a filled room could not start. Never reset, so missing players are awaited only once.</summary>
    public float SecondsEntering;

    public bool IsRoomCreator => Seat == MatchRecords.RoomCreator;
}
