namespace Thornmaw.Simulation;

/// <summary>A system whose room isn't furnished yet. It holds up nobody.</summary>
public abstract unsafe class AwaitedSystem : SystemBase
{
    public override void Update(Frame frame)
    {
        ref var systems = ref frame.Global->GameController.SetupSystems;
        (systems.UtilityAISetup, systems.CampaignSetup) = (true, true);
    }
}
