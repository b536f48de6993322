using Thornmaw.Lockstep;

namespace Thornmaw.Client;

// Watches the connection to the relay.
public sealed partial class PlayerAFKUI
{
    private const double SilenceSeconds = 10;

    private bool _isConnectionLost;
    private int m_LastRelayACKTime;
    private double m_LastRelayACKTimeReceived;

    private void WatchTheConnection()
    {
        var wasLost = _isConnectionLost;
        _isConnectionLost = IsConnectionLost();
        if (_isConnectionLost)
            BrakkaUIMediator.ConnectionLost.Invoke();
        else if (wasLost)
            BrakkaUIMediator.ConnectionRegained.Invoke();
    }

    private void StopWatching()
    {
        if (_isConnectionLost)
            BrakkaUIMediator.ConnectionRegained.Invoke();
        _isConnectionLost = false;
    }

    private bool IsConnectionLost()
    {
        // Only a match that runs through the relay needs it, and such a match has begun in a room.
        if (LockstepGame.RuntimeConfig is not { GameMode: GameMode.Multiplayer })
            return false;
        if (MatchServices.Relay is not { InRoom: true } relay)
            return true;
        if (relay.LastReceivedStamp != m_LastRelayACKTime)
            (m_LastRelayACKTime, m_LastRelayACKTimeReceived) = (relay.LastReceivedStamp, relay.ServerTime);
        return m_LastRelayACKTimeReceived > 0 && relay.ServerTime - m_LastRelayACKTimeReceived > SilenceSeconds;
    }
}
