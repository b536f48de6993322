using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>An event that somebody has raised in the room.</summary>
public readonly record struct RelayEventData(byte eventCode, object? content, int senderId);

/// <summary>Offers the events that are raised in the room as an observable sequence.</summary>
public static class RelayObservable
{
    public static IObservable<RelayEventData> RelayEvent(this RelayClient relay) => new RaisedEvents(relay);

    private sealed class RaisedEvents(RelayClient relay) : IObservable<RelayEventData>
    {
        public IDisposable Subscribe(IObserver<RelayEventData> observer) => new Subscription(relay, observer);
    }

    private sealed class Subscription : IDisposable
    {
        private readonly RelayClient _relay;
        private readonly IObserver<RelayEventData> _observer;

        public Subscription(RelayClient relay, IObserver<RelayEventData> observer)
        {
            (_relay, _observer) = (relay, observer);
            relay.EventReceived += Pass;
        }

        public void Dispose() => _relay.EventReceived -= Pass;

        private void Pass(byte code, object? content, int sender) => _observer.OnNext(new(code, content, sender));
    }
}
