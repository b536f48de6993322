using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Thornmaw.Services;

/// <summary>A record that travels by itself, as a request or as something that the server says unasked.</summary>
internal interface IMessage;

/// <summary>
/// Turns records into plain values and back, member by member. Reading checks every type, so a handler gets a whole
/// record or is never called. A member of type object holds whatever plain value was sent.
/// </summary>
internal static class Records
{
    private static readonly ConcurrentDictionary<Type, Member[]> Known = [];

    public static object? ToValue(object? record) => record switch
    {
        null or bool or int or long or float or double or string or byte[] or int[] or PropertyTable => record,
        Enum choice => Convert.ToInt32(choice, null),
        object?[] items => items.Select(ToValue).ToList(),
        _ => MembersOf(record.GetType()).ToDictionary(member => member.Property.Name, member => member.ValueIn(record)),
    };

    /// <exception cref="WireFormatException">The value is no such record.</exception>
    public static T Read<T>(object? value) => (T)Read(typeof(T), value, typeof(T).Name);

    private static object Read(Type type, object? value, string place)
    {
        if (type.IsInstanceOfType(value))
            return value;
        if (type.IsEnum && value is int number && Enum.IsDefined(type, number))
            return Enum.ToObject(type, number);
        if (type == typeof(PropertyTable) && value is Dictionary<string, object?> properties)
            return PropertyTable.From(properties);
        if (type.IsArray && value is List<object?> items)
            return ReadArray(type.GetElementType()!, items, place);
        if (type.IsClass && type.Assembly == typeof(Records).Assembly && !type.IsArray && value is Dictionary<string, object?> members)
            return ReadRecord(type, members);
        throw new WireFormatException($"{place} is missing, or is no {type.Name}.");
    }

    private static Array ReadArray(Type itemType, List<object?> items, string place)
    {
        var array = Array.CreateInstance(itemType, items.Count);
        for (var i = 0; i < items.Count; i++)
            array.SetValue(Read(itemType, items[i], place), i);
        return array;
    }

    private static object ReadRecord(Type type, Dictionary<string, object?> values)
    {
        var record = RuntimeHelpers.GetUninitializedObject(type);
        foreach (var (property, isOptional) in MembersOf(type))
        {
            var value = values.GetValueOrDefault(property.Name);
            if (value is not null || !isOptional)
                property.SetValue(record, Read(Nullable.GetUnderlyingType(property.PropertyType) ?? property.PropertyType, value, property.Name));
        }
        return record;
    }

    private static Member[] MembersOf(Type type) => Known.GetOrAdd(type, static type =>
    {
        var nullability = new NullabilityInfoContext();
        return
        [
            .. type.GetProperties(BindingFlags.Public | BindingFlags.Instance)
                .Where(property => property.CanWrite)
                .Select(property => new Member(property, nullability.Create(property).ReadState == NullabilityState.Nullable)),
        ];
    });

    private sealed record Member(PropertyInfo Property, bool IsOptional)
    {
        public object? ValueIn(object record) =>
            Property.PropertyType == typeof(object) || Property.PropertyType == typeof(IReadOnlyList<object?>)
                ? Property.GetValue(record)
                : ToValue(Property.GetValue(record));
    }
}
