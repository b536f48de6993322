using Thornmaw.Lockstep;
using Thornmaw.Simulation.AI;

namespace Thornmaw.Simulation;

/// <summary>Drives every character that no human steers: each has a brain of its own that thinks twice a second.</summary>
public sealed unsafe partial class UtilityAISystem : DelayedSystem, ISignalOnCreateAI, ISignalOnDestroyAI
{
    private static readonly FP ThinkInterval = FP.Half;

    /// <summary>Every think uses the same context, so that thinking allocates nothing. It carries no state over.</summary>
    private readonly AIContext _context = new();

    public void OnCreateAI(Frame f, EntityRefCharacter characterRef)
    {
        var character = f.GetCharacter(characterRef);
        if (character != null && character->AICharacterStatus.IsAI)
            CreateAI(f, character);
    }

    /// <summary>Takes the brain out of a hero that its player steers again.</summary>
    public void OnDestroyAI(Frame f, EntityRefCharacter characterRef)
    {
        var character = f.GetCharacter(characterRef);
        if (character == null || character->AICharacterStatus.IsAI || character->CharacterData.Type() != CharacterType.Hero)
            return;
        var brains = f.GetAllUtilityAIs();
        while (brains.Next())
        {
            if (brains.Current->Owner.Ref != character->EntityRef)
                continue;
            f.DestroyUtilityAI(brains.Current);
            return;
        }
    }

    protected override ref bool IsSetup(ref SystemsSetup systems) => ref systems.UtilityAISetup;

    protected override FP Delay(in SetupDelays delays) => delays.AISystemDelay;

    protected override void DelayedInit(Frame f)
    {
        var map = f.Layout;
        ref var roles = ref f.Global->AIController;
        f.Global->PathfindingData = map.PathfindingData;
        roles.PlayerAIData = Compile(map.PlayerAIData);
        roles.CampMobAIData = Compile(map.CampMobAIData);
        roles.ProtectorMobAIData = Compile(map.ProtectorMobAIData);
        roles.PetAIData = Compile(map.PetMobAIData);
        roles.BossMobAIData = Compile(map.BossMobAIData);
        roles.BossAIData = Compile(map.BossAIData);
    }

    protected override void UpdateRunning(Frame f)
    {
        var brains = f.GetAllUtilityAIs();
        while (brains.Next())
            Update(f, brains.Current);
    }

    private static UtilityAIData? Compile(UtilityAIDataLink link)
    {
        var data = link.Instance;
        if (data == null)
            SimulationLog.Error($"The map names the brain '{link.Guid}', which doesn't exist: its characters will stand still.");
        else
            data.CompileAI();
        return data;
    }

    private static void CreateAI(Frame f, Character* character)
    {
        var data = GetData(f.Global->AIController, character->CharacterData);
        if (data == null)
            return;
        var brain = f.CreateUtilityAI();
        if (brain == null)
        {
            SimulationLog.Error($"All {UtilityAI.Capacity} brains are in use: {character->CharacterData.Name} stands still.");
            return;
        }

        brain->UtilityAIData = data;
        brain->Owner = character->EntityRef;
    }

    private static UtilityAIData? GetData(in AIController roles, CharacterData character) => character.Type() == CharacterType.Hero
        ? roles.PlayerAIData
        : character.SubType() switch
        {
            CharacterSubType.CampMob => roles.CampMobAIData,
            CharacterSubType.Protector => roles.ProtectorMobAIData,
            CharacterSubType.PetMob => roles.PetAIData,
            CharacterSubType.BossMob => roles.BossMobAIData,
            CharacterSubType.Boss => roles.BossAIData,
            _ => null,
        };

    private void Update(Frame f, UtilityAI* brain)
    {
        if (brain->RefreshRate > 0)
        {
            brain->RefreshRate -= f.DeltaTime;
            return;
        }

        var character = f.GetCharacter(brain->Owner);
        if (character == null)
        {
            // The character is gone: a camp that respawned may have replaced it with another kind of mob.
            f.DestroyUtilityAI(brain);
            return;
        }

        if (character->CharacterStatus.IsDead)
            return;
        HandleAIPlayerUpgrading(f, character);
        Think(f, brain);
        brain->RefreshRate = ThinkInterval;
    }

    private void Think(Frame f, UtilityAI* brain)
    {
        _context.currentFrame = f;
        _context.self = brain->Owner.Ref;
        _context.utilityAI = brain->EntityRef;
        brain->UtilityAIData!.RootSelector!.Select(_context).Execute(_context);
    }
}
