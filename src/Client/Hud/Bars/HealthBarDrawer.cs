using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Gives every character its bar and moves the bars with them.</summary>
public sealed partial class HealthBarDrawer
{
    public static BrakkaAction<EntityUIBar?, CharacterView> OnPetRespawned { get; } = new();
}
