namespace Thornmaw.Simulation;

/// <summary>A system whose room isn't furnished yet.</summary>
public abstract class AwaitedSystem : SystemBase
{
    public override void Update(Frame frame)
    {
    }
}
