namespace Thornmaw.Client;

/// <summary>The kinds of bodies, by the way they move.</summary>
public enum CharacterWalkType
{
    Default = -1,
    Carno = 0,
    Dilo = 1,
    Dusk = 2,
    Rifle = 3,
    Pistol = 4,
    None = 5,
    TRex = 6,
    Protector = 7,
}
