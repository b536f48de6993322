using System.Reflection;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Writes records as text, field by field. It relies on fields lying side by side without gaps.</summary>
internal static unsafe class MemoryText
{
    /// <summary>Writes one value, or everything inside a record, and gives the number of bytes that it took.</summary>
    public static int Write(StringBuilder text, string name, byte* at, Type type)
    {
        if (type == typeof(FP))
            return Line(text, name, $"{*(FP*)at} ({*(long*)at})", sizeof(FP));
        if (type == typeof(EntityRef))
            return Line(text, name, *(EntityRef*)at, sizeof(EntityRef));
        if (type.IsEnum)
            return Line(text, name, Enum.ToObject(type, *(int*)at), sizeof(int));
        if (type == typeof(bool))
            return Line(text, name, *(bool*)at, sizeof(bool));
        if (type.IsPrimitive)
            return Marshal.SizeOf(type) == sizeof(long)
                ? Line(text, name, *(long*)at, sizeof(long))
                : Line(text, name, *(int*)at, sizeof(int));

        var fields = type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic);
        var size = 0;
        if (type.GetCustomAttribute<InlineArrayAttribute>() is { } array)
        {
            for (var i = 0; i < array.Length; i++)
                size += Write(text, name + i, at + size, fields[0].FieldType);
            return size;
        }
        foreach (var field in fields)
            size += Write(text, name == "" ? field.Name : $"{name}.{field.Name}", at + size, field.FieldType);
        return size;
    }

    private static int Line(StringBuilder text, string name, object value, int size)
    {
        text.Append(name).Append(" = ").Append(value).Append('\n');
        return size;
    }
}
