namespace Thornmaw.Simulation;

/// <summary>The systems of a match in the order in which they run.</summary>
public static class SystemSetup
{
    public static SystemBase[] CreateSystems()
    {
        SystemBase[] systems =
        [
            new ChecksumCheckSystem(),
            new PhysicsSystemPre(),
            new GameControllerSystem(),
            new CharacterSystem(),
            new ObjectivesSystem(),
            new CampSystem(),
            new UtilityAISystem(),
            new MovementSystem(),
            new VisionSystem(),
            new AbilitySystem(),
            new KillstreakSystem(),
            new UpgradeSystem(),
            new StatTrackingSystem(),
            new FatalitySystem(),
            new CampaignSystem(),
            new ChecksumSystem(),
        ];
        for (var index = 0; index < systems.Length; index++)
            systems[index].RuntimeIndex = index;
        return systems;
    }
}
