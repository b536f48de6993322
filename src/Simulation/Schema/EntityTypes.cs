namespace Thornmaw.Simulation;

/// <summary>The kinds of entities, in the order in which their slots lie in the frame.</summary>
public enum EntityTypes
{
    Ability = 1,
    Camp = 2,
    CampaignEntity = 3,
    Character = 4,
    Fatality = 5,
    Killstreak = 6,
    UtilityAI = 7,
}
