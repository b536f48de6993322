using Thornmaw.Engine;

namespace Thornmaw.Utilities;

/// <summary>Listens to an event until the returned handle is disposed.</summary>
public static class EngineEventExtensions
{
    public static IDisposable Subscribe(this EngineEvent source, Action callback)
    {
        source.AddListener(callback);
        return new Subscription(() => source.RemoveListener(callback));
    }

    public static IDisposable Subscribe(this BrakkaAction source, Action callback)
    {
        source.AddListener(callback);
        return new Subscription(() => source.RemoveListener(callback));
    }

    public static IDisposable Subscribe<T>(this BrakkaAction<T> source, Action<T> callback)
    {
        source.AddListener(callback);
        return new Subscription(() => source.RemoveListener(callback));
    }

    public static IDisposable SubscribeOnce(this BrakkaAction source, Action callback)
    {
        source.AddOnce(callback);
        return new Subscription(() => source.RemoveListener(callback));
    }

    /// <summary>Disposes the handle when the object is destroyed.</summary>
    public static T DisposeWith<T>(this T handle, SceneObject owner) where T : IDisposable
    {
        owner.GetOrAddComponent<Subscriptions>().Add(handle);
        return handle;
    }

    private sealed class Subscription(Action end) : IDisposable
    {
        private Action? _end = end;

        public void Dispose()
        {
            var end = _end;
            _end = null;
            end?.Invoke();
        }
    }

    private sealed class Subscriptions : Behaviour
    {
        private readonly List<IDisposable> _handles = [];

        public void Add(IDisposable handle) => _handles.Add(handle);

        protected override void OnDestroyed()
        {
            foreach (var handle in _handles)
                handle.Dispose();
        }
    }
}
