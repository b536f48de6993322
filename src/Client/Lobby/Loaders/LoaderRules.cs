using System.Diagnostics.CodeAnalysis;
using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>What loaders of single records and of lists have in common.</summary>
public static class LoaderRules
{
    /// <summary>Shows a loader that has a record, and says whether it has. Without one it is hidden, or left as it is.</summary>
    public static bool ShowFor(this Component loader, [NotNullWhen(true)] object? record, bool hidesOnNull)
    {
        if (record is not null || hidesOnNull)
            loader.SceneObject.SetActive(record is not null);
        return record is not null;
    }

    /// <summary>Replaces the rows of a list by one pooled row for each record, in order.</summary>
    public static void FillWithRows<T>(this Transform list, SceneObject template, IEnumerable<T> records, Action<SceneObject, T> load)
    {
        foreach (var row in list.Children)
            PoolController.DespawnInstance(row.SceneObject);
        foreach (var record in records)
        {
            var row = PoolController.SpawnInstance(template, list, activate: true);
            row.Transform.MoveToEnd();
            load(row, record);
        }
    }
}
