using System.Runtime.InteropServices;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>The header that opens every record: its own handle, and whether its slot holds a live entity.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public unsafe struct Entity
{
    public EntityRef _ref;
    public bool _active;

    public readonly EntityTypes Type => _ref._type;
    public readonly EntityRef EntityRef => _ref;

    public static Character* CastToCharacter(Entity* entity) =>
        entity != null && entity->Type == EntityTypes.Character ? (Character*)entity : null;

    public static Transform2D* GetTransform2D(Entity* entity) => entity->Type switch
    {
        EntityTypes.Ability => &((Ability*)entity)->Transform2D,
        EntityTypes.Camp => &((Camp*)entity)->Transform2D,
        EntityTypes.Character => &((Character*)entity)->Transform2D,
        EntityTypes.Fatality => &((Fatality*)entity)->Transform2D,
        _ => null,
    };

    public static Transform3D* GetTransform3D(Entity* entity) => entity->Type switch
    {
        EntityTypes.Ability => &((Ability*)entity)->Transform3D,
        EntityTypes.Killstreak => &((Killstreak*)entity)->Transform3D,
        _ => null,
    };

    public static DynamicBody* GetDynamicBody(Entity* entity) => entity->Type switch
    {
        EntityTypes.Ability => &((Ability*)entity)->DynamicBody,
        EntityTypes.Character => &((Character*)entity)->DynamicBody,
        _ => null,
    };

    /// <summary>The template from which the client builds the entity's view.</summary>
    public static AssetRefEntityPrefab GetPrefab(Entity* entity) => entity->Type switch
    {
        EntityTypes.Ability => ((Ability*)entity)->Prefab,
        EntityTypes.Camp => ((Camp*)entity)->Prefab,
        EntityTypes.Character => ((Character*)entity)->Prefab,
        EntityTypes.Killstreak => ((Killstreak*)entity)->Prefab,
        _ => default,
    };

    /// <summary>Where the entity stands on the ground plane; false for a kind that stands nowhere.</summary>
    public static bool GetEntity2dPosition(Entity* entity, out FPVector2 position)
    {
        position = default;
        var inSpace = GetTransform3D(entity);
        if (inSpace != null && inSpace->use3D)
        {
            position = inSpace->Position.To2D();
            return true;
        }
        var onGround = GetTransform2D(entity);
        if (onGround == null)
            return false;
        position = onGround->Position;
        return true;
    }
}
