namespace Thornmaw.Services;

/// <summary>Answers everything about accounts: player data, goods, friends and scripts.</summary>
internal sealed class AccountServer
{
    private const int PushTokenLength = 512;

    private static readonly HashSet<string> WritableData = ["LoadoutConfig", "MissionsProgress", "DevicesInfo", "EULA_Date", "Privacy_Date"];

    private static readonly HashSet<string> PublicData = ["Level", "PassLevel", "Mods", "Stats", "MatchHistory", "LoadoutConfig"];

    private readonly ServiceCore _core;
    private readonly ServerContent _content;
    private readonly AccountBook _book;
    private readonly Treasury _treasury;
    private readonly EventLog _events;

    public AccountServer(ServiceCore core, Store store, AccountBook book, DatabaseServer database, ServiceOptions options)
    {
        (_core, _book, _content) = (core, book, options.Content);
        _treasury = new Treasury(_content, options.Time);
        _events = new EventLog(store, options.Time);
        var calendar = new SeasonCalendar(store, _content, options.Time);
        World = new ScriptWorld(core, book, _treasury, _content, database, calendar, options.Time, options.DrawSeed, PayloadOf);
        _ = new SignInServer(core, book, options, PayloadOf);
        var scripts = new ScriptRunner(World, core.Log);
        database.Set(["Challenges"], DataNode.FromJson(Json.Write(_content.Challenges)));
        database.Set(["BattlePassRewards"], DataNode.FromJson(Json.Write(_content.PassRewards)));

        core.Handle<OnceRequest, string?>(CarryOutOnce);
        core.Handle("ExecuteCloudScript", (visitor, body) => Json.Write(RunScript(scripts, visitor, Json.ReadRequest<ScriptRequest>(body))));
        Answer("GetCombinedInfo", (string self, CombinedInfoRequest request) => PayloadOf(request.BackendId ?? self, self, request.InfoRequestParameters));
        Answer<TitleDataRequest, TitleDataResult>("GetTitleData", (_, request) => new() { Data = TitleData(request.Keys) });
        Answer<object, TitleNewsResult>("GetTitleNews", (self, _) => new() { News = ProfileScripts.NewsFor(_book.Get(self), _content) });
        Answer<UserDataRequest, UserDataResult>("GetUserData", GetUserData);
        Answer<UpdateUserDataRequest, UpdateUserDataResult>("UpdateUserData", UpdateUserData);
        Answer<CatalogRequest, CatalogResult>("GetCatalogItems", (_, request) => new() { Catalog = _content.Catalogue(request.CatalogVersion) });
        Answer<StoreRequest, StoreResult>("GetStoreItems", (_, request) => new() { StoreId = request.StoreId, Store = _content.Store(request.StoreId) });
        Answer<PurchaseRequest, PurchaseResult>("PurchaseItem", Purchase);
        Answer<object, InventoryResult>("GetUserInventory", GetInventory);
        Answer<FriendsRequest, FriendsResult>("GetFriendsList", GetFriends);
        Answer<FriendRequest, AddFriendResult>("AddFriend", AddFriend);
        Answer<FriendRequest, object>("RemoveFriend", RemoveFriend);
        Answer<DisplayNameRequest, DisplayNameResult>("UpdateUserTitleDisplayName", Rename);
        Answer<PlayerEventRequest, object>("WritePlayerEvent", WritePlayerEvent);
        Answer<PlayerEventRequest, object>("WriteTitleEvent", (_, request) =>
        {
            _events.Write("", request);
            return null;
        });
        Answer<PushRegistrationRequest, object>("RegisterForPush", (self, request) => RegisterForPush(self, request));
    }

    public ScriptWorld World { get; }

    private void Answer<TRequest, TResult>(string name, Func<string, TRequest, TResult?> answer)
        where TRequest : class, new()
        where TResult : class =>
        _core.Handle(name, (visitor, body) => answer(visitor.RequireAccount(), Json.ReadRequest<TRequest>(body)) is { } result ? Json.Write(result) : null);

    private string? CarryOutOnce(Visitor visitor, OnceRequest request)
    {
        if (request.Name is not ("ExecuteCloudScript" or "PurchaseItem") || request.Key.Length > Limits.NameLength)
            throw new RefusedException(ServiceError.InvalidRequest, $"'{request.Name}' can't be asked for once.");
        var self = visitor.RequireAccount();
        if (_book.Get(self).Receipts.Find(receipt => receipt.Key == request.Key) is { } known)
            return known.Answer;
        var answer = _core.Answer(visitor, request.Name, request.Body) as string;
        _book.Change(self, account =>
        {
            account.Receipts.Add(new() { Key = request.Key, Answer = answer?.Length <= Limits.ReceiptLength ? answer : null });
            if (account.Receipts.Count > Limits.ReceiptsPerAccount)
                account.Receipts.RemoveAt(0);
        });
        return answer;
    }

    private ScriptResult RunScript(ScriptRunner scripts, Visitor visitor, ScriptRequest request)
    {
        var result = scripts.Run(visitor, request);
        if (request.GenerateLogEvent == true)
        {
            var body = new Dictionary<string, object?> { ["FunctionName"] = request.FunctionName, ["Error"] = result.Error?.Message };
            _events.Write(visitor.RequireAccount(), new() { EventName = "cloud_script", Body = body });
        }
        return result;
    }

    private InfoResultPayload PayloadOf(string id, string reader, InfoRequestParameters parts)
    {
        var account = _book.Get(id);
        var isOwn = id == reader;
        return new InfoResultPayload
        {
            AccountInfo = parts.GetUserAccountInfo
                ? new() { BackendId = id, Created = account.Created, Email = isOwn ? account.Email : null, Linked = isOwn ? _book.CredentialsOf(id) : [] }
                : null,
            PlayerProfile = parts.GetPlayerProfile ? Profiles.Of(account) : null,
            PlayerStatistics = parts.GetPlayerStatistics ? Profiles.StatisticsOf(account) : null,
            UserData = parts.GetUserData ? Records(account, null, isOwn) : null,
            UserInventory = parts.GetUserInventory ? _treasury.InventoryOf(account) : null,
            UserVirtualCurrency = parts.GetUserVirtualCurrency && isOwn ? account.Currencies : null,
            TitleData = parts.GetTitleData ? TitleData(null) : null,
        };
    }

    private Dictionary<string, string> TitleData(List<string>? keys) =>
        _content.TitleData.Where(pair => keys is null || keys.Contains(pair.Key)).ToDictionary();

    private UserDataResult GetUserData(string self, UserDataRequest request)
    {
        var account = _book.Get(request.BackendId ?? self);
        var isNews = request.IfChangedFromDataVersion is not { } known || known != account.DataVersion;
        return new() { Data = isNews ? Records(account, request.Keys, isOwn: account.Id == self) : [], DataVersion = account.DataVersion };
    }

    private UpdateUserDataResult UpdateUserData(string self, UpdateUserDataRequest request)
    {
        foreach (var key in (request.Data?.Keys ?? Enumerable.Empty<string>()).Concat(request.KeysToRemove ?? []))
            if (!WritableData.Contains(key))
                throw new RefusedException(ServiceError.InvalidRequest, $"'{key}' is kept by the server.");
        var account = _book.Change(self, account =>
        {
            foreach (var (key, value) in request.Data ?? [])
            {
                var text = value ?? throw new RefusedException(ServiceError.InvalidRequest, $"'{key}' is missing.");
                account.SetData(key, key == "MissionsProgress" ? WithFinishedMissions(account, text) : text);
            }
            foreach (var key in request.KeysToRemove ?? [])
                account.Data.Remove(key);
            if (WritableData.Sum(key => account.Data.GetValueOrDefault(key)?.Length) > Limits.TextLength)
                throw new RefusedException(ServiceError.InvalidRequest, "This is more than an account keeps for its player.");
            account.DataVersion++;
        });
        return new() { DataVersion = account.DataVersion };
    }

    /// <summary>Adds what the player has finished on another machine, of which the writing one may not have heard.</summary>
    private static string WithFinishedMissions(Account account, string written)
    {
        var progress = Json.Read<Dictionary<string, MissionProgress?>>(written) ?? [];
        foreach (var (mission, known) in account.DataOr("MissionsProgress", new Dictionary<string, MissionProgress?>()))
            if (StageOf(known).CompareTo(StageOf(progress.GetValueOrDefault(mission))) > 0)
                progress[mission] = known;
        return Json.Write(progress);

        static (int, bool) StageOf(MissionProgress? progress) => (progress?.EpisodesCompleted ?? 0, progress?.CollectedRewards == true);
    }

    private PurchaseResult Purchase(string self, PurchaseRequest request)
    {
        var offer = _content.Store(request.StoreId).Find(item => item.ItemId == request.ItemId)
            ?? throw new RefusedException(ServiceError.ItemNotFound, "This is not on offer here.");
        if (!offer.VirtualCurrencyPrices.TryGetValue(request.VirtualCurrency, out var price) || price != request.Price)
            throw new RefusedException(ServiceError.WrongPrice, "The price has changed.");
        var items = new List<ItemInstance>();
        _book.Change(self, account =>
        {
            // The next season may have begun since the player signed in. It starts without the pass and the levels of the last one.
            var season = new SeasonProgress(World, account);
            season.AddMissingChallenges();
            if (_content.FindGood(request.ItemId) is { IsStackable: false } && account.Owns(request.ItemId))
                throw new RefusedException(ServiceError.InvalidRequest, "You own this already.");
            Treasury.Spend(account, request.VirtualCurrency, request.Price);
            items = _treasury.GrantItem(account, request.ItemId, price: offer);
            // A pass that is bought late also gives the rewards of the levels that were reached before.
            season.GrantDue();
        });
        return new() { Items = items };
    }

    private InventoryResult GetInventory(string self, object _)
    {
        var account = _book.Get(self);
        return new() { Inventory = _treasury.InventoryOf(account), VirtualCurrency = account.Currencies };
    }

    private FriendsResult GetFriends(string self, FriendsRequest request) => new()
    {
        Friends = [.. _book.Get(self).Friends.Select(_book.FindProfile).OfType<PlayerProfile>()
            .Select(friend => new FriendInfo { FriendBackendId = friend.PlayerId, Profile = friend.Limited(request.ProfileConstraints) })],
    };

    private AddFriendResult AddFriend(string self, FriendRequest request)
    {
        var id = request.FriendBackendId ?? _book.FindByName(request.FriendTitleDisplayName ?? "");
        if (id is null || id == self || !_book.Exists(id))
            throw new RefusedException(ServiceError.AccountNotFound, "There is no such player.");
        _book.Change(self, account =>
        {
            if (account.Friends.Contains(id))
                throw new RefusedException(ServiceError.AlreadyFriends, "You are friends already.");
            if (account.Friends.Count >= 200)
                throw new RefusedException(ServiceError.InvalidRequest, "The list of friends is full.");
            account.Friends.Add(id);
        });
        return new() { Created = true };
    }

    private object? RemoveFriend(string self, FriendRequest request)
    {
        _book.Change(self, account =>
        {
            if (!account.Friends.Remove(request.FriendBackendId ?? ""))
                throw new RefusedException(ServiceError.AccountNotFound, "This player is no friend of yours.");
        });
        return null;
    }

    private DisplayNameResult Rename(string self, DisplayNameRequest request)
    {
        if (NameRules.FaultOf(request.DisplayName) is { } fault)
            throw new RefusedException(ServiceError.InvalidRequest, fault);
        return new() { DisplayName = _book.Change(self, account => _book.Rename(account, request.DisplayName)).DisplayName! };
    }

    private object? WritePlayerEvent(string self, PlayerEventRequest request)
    {
        _events.Write(self, request);
        // After the video, the report asks for its rewards again; only this mark tells that from a repeated first request.
        if (request.EventName == "player_ad_rewarded")
            _book.Change(self, static account => account.LastMatch?.HasVideo = true);
        return null;
    }

    private object? RegisterForPush(string self, PushRegistrationRequest request)
    {
        if (request.DeviceToken.Length > PushTokenLength)
            throw new RefusedException(ServiceError.InvalidRequest, "This is no device token.");
        _book.Change(self, account => account.PushToken = request.DeviceToken);
        return null;
    }

    private Dictionary<string, UserDataRecord> Records(Account account, List<string>? keys, bool isOwn)
    {
        var records = account.Data.Where(pair => (keys is null || keys.Contains(pair.Key)) && (isOwn || PublicData.Contains(pair.Key)))
            .ToDictionary(pair => pair.Key, pair => new UserDataRecord { Value = pair.Value });
        // The stored week is the one of the last sign-in, and a new week may have begun since.
        if (records.ContainsKey("WeekId"))
            records["WeekId"] = new() { Value = Json.Write(World.Calendar.Week) };
        return records;
    }
}
