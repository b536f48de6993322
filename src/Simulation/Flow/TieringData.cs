using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>How much of the game a match has: new players meet fewer kinds of creatures and abilities.</summary>
[AssetRef, AssetLink]
public sealed class TieringData : AssetObject
{
    public EntityEnabled[] Characters = [];
    public bool SpecialAbilitiesEnabled;
    public bool KillstreaksEnabled;

    public bool CheckEnabled(CharacterSubType subType)
    {
        foreach (var character in Characters)
            if (character.type == subType)
                return character.isEnabled;
        return false;
    }
}

/// <summary>Whether a match has one kind of creature or objective.</summary>
public struct EntityEnabled
{
    public bool isEnabled;
    public CharacterSubType type;
}
