using System.Diagnostics.CodeAnalysis;

namespace Thornmaw.Engine;

/// <summary>Anything the engine can destroy: scene objects, components and data assets.</summary>
public abstract class EngineObject
{
    private static int _lastInstanceId;

    /// <summary>Never 0, and never used twice in one run.</summary>
    public int InstanceId { get; } = ++_lastInstanceId;

    public virtual string Name { get; set; } = "";

    /// <summary>True from the moment of destruction. Callers ask <see cref="Life.IsAlive"/>, which also accepts null.</summary>
    public bool IsDestroyed { get; private protected set; }

    /// <summary>Destroys the object at once. Destroying nothing, or the same object again, does nothing.</summary>
    public void Destroy()
    {
        if (!IsDestroyed) DestroyNow();
    }

    private protected virtual void DestroyNow() => IsDestroyed = true;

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
