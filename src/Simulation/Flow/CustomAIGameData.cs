using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>The heroes of a match among bots that somebody put together.</summary>
[AssetLink]
public sealed class CustomAIGameData : AssetObject
{
    public bool isActive;
    public CharacterDataLink[] RedPlayers = [];
    public CharacterDataLink[] BluePlayers = [];
}
