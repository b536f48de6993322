using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Heroes that were chosen by hand for a match between bots.</summary>
[AssetLink]
public sealed class CustomAIGameData : AssetObject
{
    public bool isActive;
    public CharacterDataLink[] RedPlayers = [];
    public CharacterDataLink[] BluePlayers = [];
}
