namespace Thornmaw.Simulation;

/// <summary>What a character is to those who fight it.</summary>
public static class CombatTypes
{
    /// <summary>
    /// The boss walks and fights like any creature, although its fall counts as that of an objective. Steering, target choice
    /// and the colours of health bars go by this type; awards and statistics by <see cref="CharacterData.Type"/>.
    /// </summary>
    public static CharacterType CombatType(this CharacterData data) =>
        data.SubType() is CharacterSubType.Boss or CharacterSubType.BossMob ? CharacterType.NonHero : data.Type();
}
