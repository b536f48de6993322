using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

// Reads and writes of player, title and catalogue data.
public static partial class PromiseCloudScript
{
    public static Promise<CatalogResult> GetCatalogItems(string name) =>
        Call<CatalogResult>("GetCatalogItems", new CatalogRequest { CatalogVersion = name }).Announced(result => OnGetCatalog.Invoke(name, result));

    /// <summary>Fetches the catalogues one after the other. A failure ends that.</summary>
    public static Promise<IReadOnlyList<CatalogResult>> FetchAllCatalogs(IEnumerable<string> names)
    {
        var catalogues = new List<Promise<CatalogResult>>();
        foreach (var name in names)
            catalogues.Add(catalogues.Count == 0 ? GetCatalogItems(name) : catalogues[^1].Then(_ => GetCatalogItems(name)));
        return Promise<CatalogResult>.All(catalogues);
    }

    /// <param name="keys">Null reads all.</param>
    public static Promise<TitleDataResult> GetTitleData(List<string>? keys = null) =>
        Call<TitleDataResult>("GetTitleData", new TitleDataRequest { Keys = keys }).Announced(static result => OnGetTitleData.Invoke(result));

    public static Promise<InfoResultPayload> GetLocalPlayerCombinedInfo(InfoRequestParameters parameters) =>
        Call<InfoResultPayload>("GetCombinedInfo", new CombinedInfoRequest { InfoRequestParameters = parameters })
            .Announced(payload => AnnouncePayload(parameters, payload));

    public static Promise<InfoResultPayload> GetTargetPlayerCombinedInfo(InfoRequestParameters parameters, string backendId) =>
        Call<InfoResultPayload>("GetCombinedInfo", new CombinedInfoRequest { InfoRequestParameters = parameters, BackendId = backendId });

    /// <summary>Announces information about the local player that the answer to another request has brought.</summary>
    public static void SetAsLocalPlayerInfo(InfoResultPayload? payload)
    {
        if (payload is not null)
            AnnouncePayload(null, payload);
    }

    public static Promise<DisplayNameResult> UpdateUserTitleDisplayName(string name) =>
        Call<DisplayNameResult>("UpdateUserTitleDisplayName", new DisplayNameRequest { DisplayName = name })
            .Announced(static result => OnLocalPlayerNameChange.Invoke(result));

    /// <param name="keys">Null reads all.</param>
    /// <param name="backendId">Null reads the local player's.</param>
    public static Promise<UserDataResult> GetUserData(List<string>? keys = null, string? backendId = null, uint? ifChangedFromDataVersion = null) =>
        Call<UserDataResult>("GetUserData", new UserDataRequest { Keys = keys, BackendId = backendId, IfChangedFromDataVersion = ifChangedFromDataVersion })
            .Announced(result => OnGetUserData.Invoke(backendId, result.Data));

    /// <summary>Writes, then reads all data again, so that the caller finds the change in the account data.</summary>
    public static Promise<UpdateUserDataResult> UpdateUserData(Dictionary<string, string>? data, List<string>? keysToRemove = null) =>
        Call<UpdateUserDataResult>("UpdateUserData", new UpdateUserDataRequest { Data = data, KeysToRemove = keysToRemove })
            .Then(static written => GetUserData().Then(_ => written));

    public static Promise<InventoryResult> GetUserInventory() =>
        Call<InventoryResult>("GetUserInventory").Announced(static result => OnInventoryUpdated.Invoke(result.Inventory, true));

    private static void AnnouncePayload(InfoRequestParameters? request, InfoResultPayload payload)
    {
        OnLocalPlayerInfoPayloadUpdated.Invoke(request, payload);
        if (payload.TitleData is { } titleData)
            OnGetTitleData.Invoke(new TitleDataResult { Data = titleData });
    }
}
