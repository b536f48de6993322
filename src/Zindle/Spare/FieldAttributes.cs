using Thornmaw.Engine;

namespace ZindleTools.Attributes;

/// <summary>Tells editors that a field takes only objects of a base type that also implement some interfaces.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class MustImplementAttribute(Type baseType, Type[] interfaceTypes, bool allowSceneObjects = true) : Attribute
{
    public MustImplementAttribute(Type[] interfaceTypes, bool allowSceneObjects = true)
        : this(typeof(EngineObject), interfaceTypes, allowSceneObjects) { }

    public MustImplementAttribute(Type baseType, Type interfaceType, bool allowSceneObjects = true)
        : this(baseType, [interfaceType], allowSceneObjects) { }

    public MustImplementAttribute(Type interfaceType, bool allowSceneObjects = true)
        : this([interfaceType], allowSceneObjects) { }

    public Type baseType { get; } = baseType;

    public Type[] interfaceTypes { get; } = interfaceTypes;

    /// <summary>False where only stored assets will do.</summary>
    public bool allowSceneObjects { get; } = allowSceneObjects;
}

/// <summary>Tells editors to show the parts of a field side by side, each under a label of its own.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class MultiFieldAttribute(params string[]? labels) : Attribute
{
    public MultiFieldAttribute() : this(null) { }

    public string[]? labels { get; } = labels;

    public IReadOnlyList<string> contentLabels => labels ?? [];
}

/// <summary>Links a class to the page that explains it.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class HelpURL(string link) : Attribute
{
    public string link { get; } = link;
}
