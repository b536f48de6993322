using System.Runtime.InteropServices;
using SDL;

namespace Thornmaw.Desktop;

/// <summary>Ends the game on a logout or a kill as if its window were closed. A second signal doesn't wait for that.</summary>
internal sealed unsafe class EndingSignals : IDisposable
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
        // Before there is a window, the event can't be pushed and the signal ends the process: there is nothing to store yet.
        var close = new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_QUIT };
        signal.Cancel = !_isEnding && SDL3.SDL_PushEvent(&close);
        _isEnding = true;
    }
}
