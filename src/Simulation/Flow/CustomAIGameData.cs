using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Heroes chosen by hand for a match between bots. Configurations name such an asset, but no match reads it.</summary>
[AssetLink]
public sealed class CustomAIGameData : AssetObject
{
    public bool isActive;
    public CharacterDataLink[] RedPlayers = [];
    public CharacterDataLink[] BluePlayers = [];
}
