using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>Fetches some set of players and hands them to its loaders. Of loads that overlap, only the newest is shown.</summary>
public abstract class AbstractPlayerList : View
{
    /// <summary>False where a screen loads the list itself, in order to add its own handlers.</summary>
    public bool loadOnEnable = true;

    public PlayerListUILoaderAbstract[] uiLoader = [];
    public ListStates? States;

    private int _newestLoad;
    private bool _showsPlayers;

    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public TitleData TitleData { get; set; } = null!;
    [Inject] public IRealtimeDatabaseService RealtimeDatabaseService { get; set; } = null!;

    public abstract Promise<List<PlayerProfile>?> GetPlayerProfiles();

    public virtual Promise<IReadOnlyList<BrakkaPlayerUIContract>> GetContracts(List<PlayerProfile>? profiles) =>
        Promise<IReadOnlyList<BrakkaPlayerUIContract>>.Resolved([.. (profiles ?? []).Select(ContractOf)]);

    /// <summary>Resolves once the players are shown. If a newer load replaces this one, it never rejects.</summary>
    /// <param name="prepare">Is given each contract before it is shown.</param>
    public Promise Reload(Action<BrakkaPlayerUIContract>? prepare = null)
    {
        var load = ++_newestLoad;
        if (!_showsPlayers)
            States?.ShowWaiting();
        return whenLoaded.Then(GetPlayerProfiles).Then(GetContracts).Then(contracts =>
        {
            if (!IsNewest())
                return;
            foreach (var contract in contracts)
                prepare?.Invoke(contract);
            UpdateUI(contracts);
        }, failure =>
        {
            if (IsNewest())
                throw failure;
        });

        bool IsNewest() => load == _newestLoad && IsActiveAndEnabled;
    }

    /// <summary>Reloads for a screen, and tells the player when that fails.</summary>
    public Promise ReloadOrReport(MessageManager messages, Action<BrakkaPlayerUIContract> prepare) => Reload(prepare).Catch(failure =>
    {
        Log.Warning($"The list '{Name}' could not be loaded: {failure.Report()}");
        UpdateUI([]);
        States?.ShowFailed();
        messages.ShowError("Issue", "Unable to load this player list");
    });

    public void UpdateUI(IReadOnlyList<BrakkaPlayerUIContract> contracts)
    {
        _showsPlayers = contracts.Count > 0;
        States?.ShowCount(contracts.Count);
        foreach (var loader in uiLoader)
            loader.LoadToUI(contracts);
    }

    protected BrakkaPlayerUIContract ContractOf(PlayerProfile profile)
    {
        var isFriend = PlayerAccountData.Friends.Any(friend => friend.FriendBackendId == profile.PlayerId);
        var tier = Statistic("Tier") ?? 1;
        return new()
        {
            profile = profile,
            playerReference = RealtimeDatabaseService.GetPlayerReference(profile.PlayerId),
            isFriend = isFriend,
            isFriendable = !isFriend,
            isInvitable = isFriend,
            elo = Statistic("ELO") ?? 0,
            tier = tier,
            tierRow = TitleData.TierTable?.ElementAtOrDefault(tier - 1),
        };

        int? Statistic(string name) => profile.Statistics?.Find(statistic => statistic.StatisticName == name)?.Value;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (loadOnEnable)
            Reload().CatchAndDone();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        _newestLoad++;
        UpdateUI([]);
    }
}
