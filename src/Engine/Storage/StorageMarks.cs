namespace Thornmaw.Engine;

/// <summary>
/// Marks a private field or a property as stored in scenes, templates and data assets. Public fields are stored without
/// it. A member without a setter is stored too when its type is <see cref="StorableAttribute"/>: it is filled in place.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class StoredAttribute : Attribute;

/// <summary>Keeps a public field out of files and copies.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class NotStoredAttribute : Attribute;

/// <summary>A name under which older files hold the member.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property, AllowMultiple = true)]
public sealed class FormerNameAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}

/// <summary>Marks a text that names one of the game's controls, so that a misspelt one is found when the file is read.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class ControlNameAttribute : Attribute;

/// <summary>Marks a plain class or struct whose fields are stored inside the component or asset that holds it.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct)]
public sealed class StorableAttribute : Attribute;

/// <summary>Called around storing, loading and copying; also on objects nested in a component's fields.</summary>
public interface IStorageCallbacks
{
    /// <summary>Brings the stored fields up to date before they are read.</summary>
    void OnBeforeSerialize();

    /// <summary>Runs when all stored fields are filled, before any other hook.</summary>
    void OnAfterDeserialize();
}
