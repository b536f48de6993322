using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Shows a row for each skin that the player has played.</summary>
public sealed class SkinStatsUILoader : Behaviour, IuiLoader<IEnumerable<TotalStats>>
{
    public bool disableOnNull;

    /// <summary>Has a loader of <see cref="TotalStats"/>.</summary>
    public SceneObject rowPrefab = null!;

    /// <summary>This object when unset.</summary>
    public Transform? container;

    public void LoadToUI(IEnumerable<TotalStats>? statGroups)
    {
        var parent = container ?? Transform;
        foreach (var row in parent.Children)
            row.SceneObject.DespawnPoolInstance();
        foreach (var stats in statGroups ?? [])
        {
            var row = rowPrefab.SpawnPoolInstance(parent, activate: true);
            row.Transform.SiblingIndex = parent.Children.Count - 1;
            row.GetComponent<IuiLoader<TotalStats>>()!.LoadToUI(stats);
        }
        if (statGroups != null || disableOnNull)
            SceneObject.SetActive(statGroups != null);
    }
}
