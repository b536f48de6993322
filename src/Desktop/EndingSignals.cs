using System.Runtime.InteropServices;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>A logout or a kill ends the game as its own button does, with everything stored. A second one doesn't wait for that.</summary>
internal sealed class EndingSignals : IDisposable
{
    private readonly PosixSignalRegistration[] _registrations;
    private volatile bool _isEnding;

    public EndingSignals()
    {
        PosixSignal[] signals = [PosixSignal.SIGTERM, PosixSignal.SIGINT, PosixSignal.SIGHUP];
        _registrations = Array.ConvertAll(signals, signal => PosixSignalRegistration.Create(signal, End));
    }

    public void Dispose()
    {
        foreach (var registration in _registrations)
            registration.Dispose();
    }

    private void End(PosixSignalContext signal)
    {
        signal.Cancel = !_isEnding;
        _isEnding = true;
        GameLoop.Post(Application.Quit);
    }
}
