using Thornmaw.Engine;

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
        this.ShowFor(statGroups, disableOnNull);
        (container ?? Transform).FillWithRows(rowPrefab, statGroups ?? [], static (row, stats) => row.GetComponent<IuiLoader<TotalStats>>()!.LoadToUI(stats));
    }
}
