using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>What a list of players is ordered by.</summary>
public enum SortOption
{
    DontSort,
    PlayerName,
    Rank,
    Tier,
}

/// <summary>Which end of the order comes first.</summary>
public enum SortDirection
{
    None,
    Ascending,
    Desending,
}

/// <summary>Orders players, lowest first, and puts them on cards.</summary>
public abstract class PlayerListUILoaderAbstract : Behaviour, IuiLoader<IEnumerable<BrakkaPlayerUIContract>>
{
    public SortOption sortBy = SortOption.Rank;

    /// <summary>Null for players who stay in the order in which they come.</summary>
    public static IComparer<BrakkaPlayerUIContract>? GetSortComparer(SortOption option) => option switch
    {
        SortOption.DontSort => null,
        SortOption.PlayerName => By(static player => player.profile.DisplayName, StringComparer.OrdinalIgnoreCase),
        SortOption.Tier => By(static player => player.tier),
        _ => By(static player => player.elo),
    };

    public void LoadToUI(IEnumerable<BrakkaPlayerUIContract>? contracts)
    {
        contracts ??= [];
        PopulatePlayerList(GetSortComparer(sortBy) is { } comparer ? contracts.Order(comparer) : contracts);
    }

    protected abstract void PopulatePlayerList(IEnumerable<BrakkaPlayerUIContract> contracts);

    protected static void LoadCard(SceneObject card, BrakkaPlayerUIContract contract)
    {
        foreach (var loader in card.GetComponents<IuiLoader<BrakkaPlayerUIContract>>())
            loader.LoadToUI(contract);
    }

    private static Comparer<BrakkaPlayerUIContract> By<TKey>(Func<BrakkaPlayerUIContract, TKey> key, IComparer<TKey>? order = null) =>
        Comparer<BrakkaPlayerUIContract>.Create((one, other) => (order ?? Comparer<TKey>.Default).Compare(key(one), key(other)));
}

/// <summary>Shows as many cards as there are players.</summary>
public sealed class PlayerListUILoader : PlayerListUILoaderAbstract
{
    public SortDirection direction = SortDirection.Ascending;
    public SceneObject uiLoaderTemplate = null!;
    public Transform container = null!;

    protected override void PopulatePlayerList(IEnumerable<BrakkaPlayerUIContract> contracts) =>
        container.FillWithRows(uiLoaderTemplate, direction == SortDirection.Desending ? contracts.Reverse() : contracts, LoadCard);
}

/// <summary>Shows as many players as it has slots.</summary>
public sealed class SlottedPlayerListUILoader : PlayerListUILoaderAbstract
{
    public SceneObject[] Slots = [];

    protected override void PopulatePlayerList(IEnumerable<BrakkaPlayerUIContract> contracts)
    {
        foreach (var slot in Slots)
            PoolController.Deactivate(slot);
        foreach (var (slot, contract) in Slots.Zip(contracts))
        {
            LoadCard(slot, contract);
            PoolController.Activate(slot);
        }
    }
}

/// <summary>Marks a card of a list of players; it does nothing itself.</summary>
public sealed class PlayerListItemView : Behaviour;
