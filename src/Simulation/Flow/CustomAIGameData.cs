using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>The heroes of a match between bots, when somebody has chosen them.</summary>
[AssetLink]
public sealed class CustomAIGameData : AssetObject
{
    public bool isActive;
    public CharacterDataLink[] RedPlayers = [];
    public CharacterDataLink[] BluePlayers = [];
}
