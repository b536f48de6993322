namespace Thornmaw.Engine;

/// <summary>An event or signal that a behaviour can <see cref="Behaviour.Listen"/> to.</summary>
public interface IListenable<in TListener> where TListener : Delegate
{
    void AddListener(TListener listener);

    void RemoveListener(TListener listener);
}

/// <summary>When a behaviour stops listening.</summary>
public enum Until
{
    /// <summary>When it is next disabled, deactivated or destroyed. For listening that begins in the enabled hook.</summary>
    Disabled,

    /// <summary>When it is destroyed. For listening that begins once, and goes on while the object is hidden or pooled.</summary>
    Destroyed,
}
