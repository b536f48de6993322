using System.Collections;
using System.Reflection;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.Content;

/// <summary>One value inside an asset, with the path to it as people would write it.</summary>
/// <param name="Owner">The class that has the field.</param>
public readonly record struct AssetField(string Path, Type Owner, string Name, object? Value);

/// <summary>Walks through everything that an asset holds, for checks that concern all classes alike.</summary>
public static class AssetFields
{
    public static IEnumerable<AssetField> Walk(AssetObject asset) => Walk(asset, "");

    private static IEnumerable<AssetField> Walk(object holder, string path)
    {
        foreach (var field in holder.GetType().GetFields(BindingFlags.Public | BindingFlags.Instance))
        {
            foreach (var found in Unfold(new AssetField(path + field.Name, holder.GetType(), field.Name, field.GetValue(holder))))
                yield return found;
        }
    }

    private static IEnumerable<AssetField> Unfold(AssetField field)
    {
        yield return field;
        if (field.Value is IList list)
        {
            for (var i = 0; i < list.Count; i++)
            {
                foreach (var found in Unfold(field with { Path = $"{field.Path}[{i}]", Value = list[i] }))
                    yield return found;
            }
        }
        else if (field.Value != null && HasParts(field.Value.GetType()))
        {
            foreach (var found in Walk(field.Value, field.Path + "."))
                yield return found;
        }
    }

    private static bool HasParts(Type type) =>
        !type.IsPrimitive && !type.IsEnum && type != typeof(string) && type != typeof(FP) && !type.IsAssignableTo(typeof(IAssetLink));
}
