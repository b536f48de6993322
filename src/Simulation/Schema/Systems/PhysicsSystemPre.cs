namespace Thornmaw.Simulation;

/// <summary>Moves the bodies and reports who began to touch whom.</summary>
public sealed class PhysicsSystemPre : SystemBase
{
    public override void Update(Frame frame) => frame.StepPhysics();
}
