using Vexil.extensions.signal;

namespace Thornmaw.Client;

/// <summary>The three layouts of the menu's stage.</summary>
public enum CharacterPosition
{
    ReCenter = 0,
    Store = 1,
    MatchupLobby = 2,
}

/// <summary>Tells which layout of the stage a screen is made for.</summary>
public sealed class PositionCharacterSignal : Signal<CharacterPosition>;
