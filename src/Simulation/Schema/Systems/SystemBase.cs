namespace Thornmaw.Simulation;

/// <summary>A part of the match's rules. A system keeps no state: all that a tick can change lies in the frame.</summary>
public abstract class SystemBase : ISignal
{
    /// <summary>The system's place in the order in which systems run and hear signals.</summary>
    public int RuntimeIndex { get; internal set; }

    public virtual bool StartEnabled => true;

    /// <summary>Runs once, on the frame that the match starts from.</summary>
    public virtual void OnInit(Frame frame)
    {
    }

    public virtual void OnEnabled(Frame frame)
    {
    }

    public virtual void OnDisabled(Frame frame)
    {
    }

    public abstract void Update(Frame frame);
}
