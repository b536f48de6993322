using Thornmaw.Simulation;

namespace Brakka.Helpers;

/// <summary>Short questions about entities.</summary>
public static class EntityExtensions
{
    public static bool IsType(this EntityRef e, EntityTypes type) => e != EntityRef.None && e._type == type;

    public static bool IsType(this in Entity e, EntityTypes type) => e._ref.IsType(type);
}
