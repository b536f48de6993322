namespace Thornmaw.Client;

/// <summary>The four chests, from the plainest to the richest. The names are the keys of the chest models.</summary>
public enum ChestRarity
{
    Green = 0,
    Blue = 1,
    Red = 2,
    Yellow = 3,
}
