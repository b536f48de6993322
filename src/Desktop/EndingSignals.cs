using System.Runtime.InteropServices;
using SDL;

namespace Thornmaw.Desktop;

/// <summary>A logout or a kill ends the game as closing its window does, with everything stored. A second one doesn't wait for that.</summary>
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
        // While there is no window yet, there is nothing to store either.
        var close = new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_QUIT };
        signal.Cancel = !_isEnding && SDL3.SDL_PushEvent(&close);
        _isEnding = true;
    }
}
