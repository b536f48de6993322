using System.Collections;
using System.Diagnostics.CodeAnalysis;

namespace Thornmaw.Engine;

/// <summary>Anything the engine can destroy: scene objects, components and data assets.</summary>
public abstract class EngineObject
{
    private static int _lastInstanceId;

    /// <summary>Never 0, and never used twice in one run.</summary>
    public int InstanceId { get; } = Interlocked.Increment(ref _lastInstanceId);

    public virtual string Name { get; set; } = "";

    /// <summary>True from the moment of destruction. Callers ask <see cref="Life.IsAlive"/>, which also accepts null.</summary>
    public bool IsDestroyed { get; private set; }

    /// <summary>The counterpart in the copy that is just being made.</summary>
    internal EngineObject? Twin { get; set; }

    /// <summary>Destroys the object at once. Does nothing if it is destroyed already.</summary>
    public void Destroy()
    {
        if (!IsDestroyed)
            DestroyNow();
    }

    /// <summary>Destroys the object after so many scaled seconds, whether it is active by then or not.</summary>
    public void Destroy(float afterSeconds) => GameLoop.Start(new Routine(null, DestroyAfter(afterSeconds)));

    internal void MarkDestroyed() => IsDestroyed = true;

    private protected virtual void DestroyNow() => MarkDestroyed();

    private IEnumerator DestroyAfter(float seconds)
    {
        yield return Wait.Seconds(seconds);
        Destroy();
    }

    public override string ToString() => $"{Name} ({GetType().Name})";
}

public static class Life
{
    /// <summary>
    /// True when there is an object and it has not been destroyed. Holds through variables of any type,
    /// where a plain null test would take a destroyed object for a living one.
    /// </summary>
    public static bool IsAlive([NotNullWhen(true)] this object? candidate) =>
        candidate is EngineObject engineObject ? !engineObject.IsDestroyed : candidate is not null;

    /// <summary>The object itself while it is alive, otherwise nothing: for chains of ?. and ??.</summary>
    public static T? OrNothing<T>(this T? candidate) where T : class => candidate.IsAlive() ? candidate : null;
}
