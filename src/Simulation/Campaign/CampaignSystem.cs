using Thornmaw.Lockstep;
using Thornmaw.Simulation.Campaign;

namespace Thornmaw.Simulation;

/// <summary>Runs the tutorial's script beside the first player's hero, at most one step a tick.</summary>
public sealed unsafe class CampaignSystem : DelayedSystem, ISignalOnCreateCampaign, ISignalOnGameEnded
{
    /// <summary>Every step uses the same context, so that waiting for one allocates nothing.</summary>
    private readonly CampaignContext _context = new();

    public override void Update(Frame f)
    {
        if (f.RuntimeConfig.isCampaignEnabled)
            base.Update(f);
        else
            f.Global->GameController.SetupSystems.CampaignSetup = true;
    }

    public void OnCreateCampaign(Frame f, EntityRefCharacter characterRef)
    {
        var script = f.CreateCampaignEntity();
        if (script != null)
            script->Owner = (EntityRef)characterRef;
    }

    /// <summary>Finishes the script with the match. One whose last step is to win would otherwise never end.</summary>
    public void OnGameEnded(Frame f, Team WinningTeam)
    {
        var scripts = f.GetAllCampaignEntities();
        while (scripts.Next())
            Finish(f, scripts.Current);
    }

    protected override ref bool IsSetup(ref SystemsSetup systems) => ref systems.CampaignSetup;

    protected override FP Delay(in SetupDelays delays) => delays.CampaignSystemDelay;

    protected override void DelayedInit(Frame f)
    {
        var mission = f.RuntimeConfig.CampaignData.Instance;
        mission?.CompileCampaign();
        f.Global->CampaignController.CampaignData = mission;
        SimulationLog.Info("Campaign System Setup");
    }

    protected override void UpdateRunning(Frame f)
    {
        var scripts = f.GetAllCampaignEntities();
        while (scripts.Next())
        {
            scripts.Current->CampaignData ??= f.Global->CampaignController.CampaignData;
            Update(f, scripts.Current);
        }
    }

    private void Update(Frame f, CampaignEntity* script)
    {
        var hero = f.GetCharacter(script->Owner);
        var steps = script->CampaignData?.campaignArray ?? [];
        if (hero == null || hero->CharacterStatus.IsDead || script->curIndex >= steps.Length)
        {
            Finish(f, script);
            return;
        }

        _context.currentFrame = f;
        _context.self = hero->EntityRef;
        _context.campaign = script->EntityRef;
        var step = steps[script->curIndex];
        if (!step.Score(_context))
            return;
        step.action?.Execute(_context);
        script->curIndex++;
    }

    private static void Finish(Frame f, CampaignEntity* script)
    {
        f.Events.CampaignFinished();
        f.DestroyCampaignEntity(script);
    }
}
