using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>
/// A system that sets itself up during the match's set-up, after a delay of its own, so that one tick doesn't create
/// everything. Its work begins with play.
/// </summary>
public abstract unsafe class DelayedSystem : SystemBase
{
    public override void Update(Frame frame)
    {
        ref var ready = ref IsSetup(ref frame.Global->GameController.SetupSystems);
        if (!ready)
        {
            if (frame.Global->GameController.SetupTimer <= Delay(frame.Rules.SetupDelays))
                return;
            // The flag is set first: a set-up that throws would otherwise run again in every tick, and create everything anew.
            ready = true;
            DelayedInit(frame);
        }
        if (frame.Global->GameController.State == GameState.Running)
            UpdateRunning(frame);
    }

    /// <summary>The flag that tells that this system is set up.</summary>
    protected abstract ref bool IsSetup(ref SystemsSetup systems);

    protected abstract FP Delay(in SetupDelays delays);

    protected abstract void DelayedInit(Frame frame);

    protected abstract void UpdateRunning(Frame frame);
}
