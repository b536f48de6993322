namespace Thornmaw.Client;

/// <summary>How far a player has come on the way into a match.</summary>
public enum RozarozirState
{
    Null = -1,

    /// <summary>The entry is written and waits for the matcher.</summary>
    Entry,

    HaveGroup,
    HaveGameEntry,
    HaveGame,
    ConnectToRelay,
    ReadyForGame,

    /// <summary>In the room, waiting until everybody is there and ready.</summary>
    EnterGame,

    Complete,

    /// <summary>Somebody is missing, and the master chooses a bot for the seat.</summary>
    DroppedPlayer,
}
