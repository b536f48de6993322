using System.Numerics;
using Thornmaw.Engine;
using ZindleTools.Utilities;

namespace ZindleTools.API;

/// <summary>
/// One argument of a stored listener: a value that stands in the file, or a mark that the event itself brings it. There is
/// a slot for each kind of value, and <see cref="ZindleArgumentType"/> says which one counts.
/// </summary>
[Storable]
public sealed class ZindleArgumentCache : IStorageCallbacks
{
    private static readonly Dictionary<Type, ZindleArgumentType> typeMap = new()
    {
        [typeof(bool)] = ZindleArgumentType.Bool,
        [typeof(double)] = ZindleArgumentType.Double,
        [typeof(float)] = ZindleArgumentType.Float,
        [typeof(EngineObject)] = ZindleArgumentType.Object,
        [typeof(string)] = ZindleArgumentType.String,
        [typeof(int)] = ZindleArgumentType.Integer,
        [typeof(Vector2)] = ZindleArgumentType.Vector2,
        [typeof(Vector3)] = ZindleArgumentType.Vector3,
        [typeof(Vector4)] = ZindleArgumentType.Vector4,
        [typeof(Gradient)] = ZindleArgumentType.Gradient,
        [typeof(Color)] = ZindleArgumentType.Color,
        [typeof(Quaternion)] = ZindleArgumentType.Quaternion,
    };

    [Stored, FormerName("dynamic")] private bool m_dynamic;
    [Stored] private ZindleArgumentType m_argumentType;
    [Stored] private string? m_ParameterName;
    [Stored, FormerName("objectArgument")] private EngineObject? m_ObjectArgument;
    [Stored, FormerName("objectArgumentAssemblyTypeName")] private string m_ObjectArgumentAssemblyTypeName = "";
    [Stored, FormerName("stringArgument")] private string? m_StringArgument;
    [Stored] private bool m_BoolArgument;
    [Stored, FormerName("floatArgument")] private float m_FloatArgument;
    [Stored] private double m_doubleArgument;
    [Stored, FormerName("intArgument")] private int m_IntArgument;
    [Stored] private Vector2 m_vector2Argument;
    [Stored] private Vector3 m_vector3Argument;
    [Stored] private Vector4 m_vector4Argument;
    [Stored] private Gradient? m_GradientArgument;

    /// <summary>A parameter of one of these types, or of a type derived from one, can take a value from a file.</summary>
    public static IReadOnlyCollection<Type> SupportedTypes => typeMap.Keys;

    public bool Dynamic { get => m_dynamic; set => m_dynamic = value; }
    public ZindleArgumentType ZindleArgumentType { get => m_argumentType; set => m_argumentType = value; }
    public string? ParameterName { get => m_ParameterName; set => m_ParameterName = value; }
    public string? StringArgument { get => m_StringArgument; set => m_StringArgument = value; }
    public bool BoolArgument { get => m_BoolArgument; set => m_BoolArgument = value; }
    public float FloatArgument { get => m_FloatArgument; set => m_FloatArgument = value; }
    public double DoubleArgument { get => m_doubleArgument; set => m_doubleArgument = value; }
    public int IntArgument { get => m_IntArgument; set => m_IntArgument = value; }
    public Vector2 Vector2Argument { get => m_vector2Argument; set => m_vector2Argument = value; }
    public Vector3 Vector3Argument { get => m_vector3Argument; set => m_vector3Argument = value; }
    public Vector4 Vector4Argument { get => m_vector4Argument; set => m_vector4Argument = value; }
    public Gradient? GradientArgument { get => m_GradientArgument; set => m_GradientArgument = value; }

    /// <summary>The type that <see cref="ObjectArgument"/> is declared as: its name and that of its module.</summary>
    public string engineObjectArgumentAssemblyTypeName => m_ObjectArgumentAssemblyTypeName;

    public EngineObject? ObjectArgument
    {
        get => m_ObjectArgument;
        set
        {
            m_ObjectArgument = value;
            DeclareObject(value.OrNothing()?.GetType());
        }
    }

    /// <summary>Knows exactly the <see cref="SupportedTypes"/>, none of their descendants.</summary>
    public static ZindleArgumentType GetArgumentType(Type type)
    {
        ArgumentNullException.ThrowIfNull(type);
        return typeMap.TryGetValue(type, out var kind) ? kind : throw new ArgumentException("The provided Type is not supported", nameof(type));
    }

    /// <summary>The kind that a parameter can be filled with; <see cref="ZindleArgumentType.Dynamic"/> where only the event can.</summary>
    internal static ZindleArgumentType GetKindFor(Type parameter) =>
        typeMap.TryGetValue(parameter, out var kind) ? kind
        : parameter.Is<EngineObject>() || parameter.IsInterface ? ZindleArgumentType.Object
        : ZindleArgumentType.Dynamic;

    public static Type? GetArgumentType(ZindleArgumentType kind, string typeName)
    {
        if (kind == ZindleArgumentType.Object)
            return StoredTypeNames.Find(typeName) ?? typeof(EngineObject);
        foreach (var (type, known) in typeMap)
            if (known == kind)
                return type;
        return null;
    }

    public Type? GetArgumentType() => GetArgumentType(m_argumentType, m_ObjectArgumentAssemblyTypeName);

    public object? GetRawArgument() => m_argumentType switch
    {
        ZindleArgumentType.Object => m_ObjectArgument.IsAlive() && !m_ObjectArgument.GetType().Is(GetArgumentType()) ? null : m_ObjectArgument,
        ZindleArgumentType.String => m_StringArgument,
        ZindleArgumentType.Integer => m_IntArgument,
        ZindleArgumentType.Bool => m_BoolArgument,
        ZindleArgumentType.Float => m_FloatArgument,
        ZindleArgumentType.Double => m_doubleArgument,
        ZindleArgumentType.Vector2 => m_vector2Argument,
        ZindleArgumentType.Vector3 => m_vector3Argument,
        ZindleArgumentType.Vector4 => m_vector4Argument,
        ZindleArgumentType.Gradient => m_GradientArgument,
        ZindleArgumentType.Color => m_vector4Argument.ToColor(),
        ZindleArgumentType.Quaternion => m_vector4Argument.ToQuaternion(),
        _ => null,
    };

    /// <summary>Fills the slot of the current kind and leaves the others alone.</summary>
    /// <exception cref="InvalidCastException">The value is of another kind.</exception>
    public void SetRawArgument(object? value)
    {
        switch (m_argumentType)
        {
            case ZindleArgumentType.Object:
                SetObject(ValueCast.To<EngineObject?>(value));
                break;
            case ZindleArgumentType.String:
                m_StringArgument = ValueCast.To<string?>(value);
                break;
            case ZindleArgumentType.Integer:
                m_IntArgument = ValueCast.To<int>(value);
                break;
            case ZindleArgumentType.Bool:
                m_BoolArgument = ValueCast.To<bool>(value);
                break;
            case ZindleArgumentType.Float:
                m_FloatArgument = ValueCast.To<float>(value);
                break;
            case ZindleArgumentType.Double:
                m_doubleArgument = ValueCast.To<double>(value);
                break;
            case ZindleArgumentType.Vector2:
                m_vector2Argument = ValueCast.To<Vector2>(value);
                break;
            case ZindleArgumentType.Vector3:
                m_vector3Argument = ValueCast.To<Vector3>(value);
                break;
            case ZindleArgumentType.Vector4:
                m_vector4Argument = ValueCast.To<Vector4>(value);
                break;
            case ZindleArgumentType.Gradient:
                m_GradientArgument = ValueCast.To<Gradient?>(value);
                break;
            case ZindleArgumentType.Color:
                m_vector4Argument = ValueCast.To<Color>(value).ToVector4();
                break;
            case ZindleArgumentType.Quaternion:
                m_vector4Argument = ValueCast.To<Quaternion>(value).ToVector4();
                break;
        }
    }

    internal void DeclareObject(Type? type)
    {
        m_ObjectArgumentAssemblyTypeName = type?.AssemblyQualifiedName ?? "";
        CleanTypeName();
    }

    /// <summary>Removes the assembly's version from the stored type name, so that later versions find the type too.</summary>
    public void CleanTypeName() => m_ObjectArgumentAssemblyTypeName = StoredTypeNames.Shorten(m_ObjectArgumentAssemblyTypeName);

    public void OnBeforeSerialize() => CleanTypeName();

    public void OnAfterDeserialize() => CleanTypeName();

    // The method is found by the declared type, so a type must be declared that the object has.
    private void SetObject(EngineObject? value)
    {
        m_ObjectArgument = value;
        if (value.IsAlive() && (m_ObjectArgumentAssemblyTypeName == "" || !value.GetType().Is(GetArgumentType())))
            DeclareObject(value.GetType());
    }
}
