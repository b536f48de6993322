using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>A component that hears from the running match while it is enabled.</summary>
public abstract class LockstepCallbacks : Behaviour
{
    private static readonly List<LockstepCallbacks> Listening = [];

    public virtual void OnGameStart() { }

    /// <summary>The match has new frames to show.</summary>
    public virtual void OnUpdateView() { }

    public virtual void OnMapChangeBegin() { }
    public virtual void OnMapChangeDone() { }
    public virtual void OnChecksumError(ChecksumError error, IReadOnlyList<Frame> frames) { }

    protected override void OnEnabled() => Listening.Add(this);
    protected override void OnDisabled() => Listening.Remove(this);

    /// <summary>Goes from the last component to the first, so that none is skipped when another is removed.</summary>
    internal static void Tell<T>(T news, Action<LockstepCallbacks, T> call)
    {
        for (var i = Listening.Count - 1; i >= 0; i--)
        {
            if (i >= Listening.Count)
                continue;
            try
            {
                call(Listening[i], news);
            }
            catch (Exception exception)
            {
                SimulationLog.Exception(exception);
            }
        }
    }
}
