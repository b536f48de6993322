namespace Thornmaw.Services;

/// <summary>Answers everything about accounts: signing in, player data, goods, friends and scripts.</summary>
internal sealed class AccountServer
{
    private static readonly HashSet<string> WritableData = ["LoadoutConfig", "MissionsProgress", "DevicesInfo", "EULA_Date", "Privacy_Date"];

    private static readonly HashSet<string> PublicData = ["Level", "PassLevel", "Mods", "Stats", "MatchHistory", "LoadoutConfig"];

    private readonly ServiceCore _core;
    private readonly Store _store;
    private readonly ServerContent _content;
    private readonly AccountBook _book;
    private readonly Treasury _treasury;
    private readonly ScriptRunner _scripts;

    public AccountServer(ServiceCore core, Store store, DatabaseServer database, ServiceOptions options)
    {
        (_core, _store, _content) = (core, store, options.Content);
        _book = new AccountBook(store, options.Time);
        _treasury = new Treasury(_content, options.Time);
        _scripts = new ScriptRunner(new ScriptWorld(core, _book, _treasury, _content, database, options.Time, PayloadOf));

        Answer<SignInRequest, SignInResult>("SignIn", SignIn, beforeSignIn: true);
        Answer<AddCredentialsRequest, object>("AddCredentials", AddCredentials);
        Answer<LinkRequest, object>("Link", Link);
        Answer<LinkRequest, object>("Unlink", Unlink);
        Answer<CombinedInfoRequest,
            InfoResultPayload>("GetCombinedInfo", (self, request) => PayloadOf(request.BackendId ?? self, self, request.InfoRequestParameters));
        Answer<TitleDataRequest, TitleDataResult>("GetTitleData", (_, request) => new() { Data = TitleData(request.Keys) });
        Answer<object, TitleNewsResult>("GetTitleNews", (_, _) => new() { News = _content.News });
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
        Answer<PlayerEventRequest, object>("WritePlayerEvent", (self, request) => WriteEvent(self, request));
        Answer<PlayerEventRequest, object>("WriteTitleEvent", (_, request) => WriteEvent("", request));
        Answer<PushRegistrationRequest, object>("RegisterForPush", (self, request) => RegisterForPush(self, request));
        Answer<ScriptRequest, ScriptResult>("ExecuteCloudScript", _scripts.Run);
    }

    private void Answer<TRequest, TResult>(string name, Func<string, TRequest, TResult?> answer, bool beforeSignIn = false)
        where TRequest : class, new()
        where TResult : class
    {
        _core.Handle(name, (visitor, body) =>
        {
            var request = body is string json ? Json.Read<TRequest>(json) ?? new() : new TRequest();
            var result = answer(beforeSignIn ? "" : visitor.RequireAccount(), request);
            // Whoever signs in is from now on the owner of that account on this channel.
            if (result is SignInResult signedIn)
                visitor.AccountId = signedIn.BackendId;
            return result is null ? null : Json.Write(result);
        }, beforeSignIn);
    }

    private SignInResult SignIn(string _, SignInRequest request)
    {
        if (request.Credential.Length == 0)
            throw new RefusedException(request.Kind == CredentialKind.Social
                ? ServiceError.SocialNetworkFailed
                : ServiceError.WrongCredentials, "Nothing was given to sign in with.");
        var id = _book.FindByCredential(request.Kind, request.Credential);
        if (request.Kind == CredentialKind.Email && (id is null || !_book.IsPassword(request.Credential, request.Password ?? "")))
            throw new RefusedException(ServiceError.WrongCredentials, "The e-mail address or the password is wrong.");
        var isNew = id is null;
        if (isNew && !request.CreateAccount)
            throw new RefusedException(ServiceError.AccountNotFound, "There is no account for this sign-in.");
        // A short secret could be guessed.
        if (isNew && request.Credential.Length < 16)
            throw new RefusedException(ServiceError.WrongCredentials, "A new account needs a secret of at least 16 letters.");
        var account = isNew ? _book.Create() : _book.Get(id!);
        if (isNew)
            _book.Link(account.Id, request.Kind, request.Credential);
        return new SignInResult
        {
            BackendId = account.Id,
            Entity = new EntityKey { Id = account.EntityId },
            SessionTicket = AccountBook.NewId(32),
            NewlyCreated = isNew,
            InfoResultPayload = request.InfoRequestParameters is { } parts ? PayloadOf(account.Id, account.Id, parts) : null,
        };
    }

    private object? AddCredentials(string self, AddCredentialsRequest request)
    {
        if (!request.Email.Contains('@'))
            throw new RefusedException(ServiceError.InvalidRequest, "This is no e-mail address.");
        if (_book.FindByCredential(CredentialKind.Email, request.Email) is { } owner && owner != self)
            throw new RefusedException(ServiceError.CredentialTaken, "This e-mail address belongs to another account.");
        _book.Unlink(self, CredentialKind.Email);
        _book.Link(self, CredentialKind.Email, request.Email, request.Password);
        Change(self, account => account.Email = request.Email.Trim());
        return null;
    }

    private object? Link(string self, LinkRequest request)
    {
        if (request.Kind == CredentialKind.Email)
            throw new RefusedException(ServiceError.InvalidRequest, "An e-mail address is added with its password.");
        if (request.Credential.Length < 16)
            throw new RefusedException(ServiceError.WrongCredentials, "There is nothing to link.");
        if (_book.FindByCredential(request.Kind, request.Credential) is { } owner && owner != self && !request.ForceLink)
            throw new RefusedException(ServiceError.CredentialTaken, "This sign-in belongs to another account.");
        _book.Link(self, request.Kind, request.Credential);
        return null;
    }

    private object? Unlink(string self, LinkRequest request)
    {
        if (_book.CredentialsOf(self).All(kind => kind == request.Kind))
            throw new RefusedException(ServiceError.InvalidRequest, "This is the only way into the account: add another one first.");
        _book.Unlink(self, request.Kind);
        return null;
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
            PlayerProfile = parts.GetPlayerProfile ? Profiles.Of(account, null) : null,
            PlayerStatistics = parts.GetPlayerStatistics ? Profiles.StatisticsOf(account) : null,
            UserData = parts.GetUserData ? Records(account, null, isOwn) : null,
            UserInventory = parts.GetUserInventory ? account.Inventory : null,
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
        var account = Change(self, account =>
        {
            foreach (var (key, value) in request.Data ?? [])
            {
                if (value.Length > Limits.TextLength)
                    throw new RefusedException(ServiceError.InvalidRequest, $"'{key}' is too long.");
                account.SetData(key, value);
            }
            foreach (var key in request.KeysToRemove ?? [])
                account.Data.Remove(key);
            account.DataVersion++;
        });
        return new() { DataVersion = account.DataVersion };
    }

    private PurchaseResult Purchase(string self, PurchaseRequest request)
    {
        var offer = _content.Store(request.StoreId).Find(item => item.ItemId == request.ItemId)
            ?? throw new RefusedException(ServiceError.ItemNotFound, "This is not on offer here.");
        if (!offer.VirtualCurrencyPrices.TryGetValue(request.VirtualCurrency, out var price) || price != request.Price)
            throw new RefusedException(ServiceError.WrongPrice, "The price has changed.");
        var items = new List<ItemInstance>();
        Change(self, account =>
        {
            if (_content.FindGood(request.ItemId) is { IsStackable: false, Bundle: null } && account.Owns(request.ItemId))
                throw new RefusedException(ServiceError.InvalidRequest, "You own this already.");
            Treasury.Spend(account, request.VirtualCurrency, request.Price);
            items = _treasury.GrantItem(account, request.ItemId, price: offer);
        });
        return new() { Items = items };
    }

    private InventoryResult GetInventory(string self, object _)
    {
        var account = _book.Get(self);
        return new() { Inventory = account.Inventory, VirtualCurrency = account.Currencies };
    }

    private FriendsResult GetFriends(string self, FriendsRequest request) => new()
    {
        Friends = [.. _book.Get(self).Friends.Select(_book.Find).OfType<Account>()
            .Select(friend => new FriendInfo { FriendBackendId = friend.Id, Profile = Profiles.Of(friend, request.ProfileConstraints) })],
    };

    private AddFriendResult AddFriend(string self, FriendRequest request)
    {
        var id = request.FriendBackendId ?? _book.FindByName(request.FriendTitleDisplayName ?? "");
        if (id is null || id == self || _book.Find(id) is null)
            throw new RefusedException(ServiceError.AccountNotFound, "There is no such player.");
        Change(self, account =>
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
        Change(self, account =>
        {
            if (!account.Friends.Remove(request.FriendBackendId ?? ""))
                throw new RefusedException(ServiceError.AccountNotFound, "This player is no friend of yours.");
        });
        return null;
    }

    private DisplayNameResult Rename(string self, DisplayNameRequest request)
    {
        var name = request.DisplayName.Trim();
        if (name.Length is < 3 or > 20 || name.Any(char.IsControl))
            throw new RefusedException(ServiceError.InvalidRequest, "A name has 3 to 20 letters.");
        return new() { DisplayName = Change(self, account => _book.Rename(account, name)).DisplayName! };
    }

    private object? WriteEvent(string account, PlayerEventRequest request)
    {
        if (request.EventName.Length is 0 or > 100)
            throw new RefusedException(ServiceError.InvalidRequest, "An event needs a name of up to 100 letters.");
        _store.Write("INSERT INTO events (account, name, time, body) VALUES (@1, @2, @3, @4)",
            account, request.EventName, _core.Time.GetUtcNow().ToUnixTimeMilliseconds(), Json.Write(request.Body));
        return null;
    }

    private object? RegisterForPush(string self, PushRegistrationRequest request)
    {
        Change(self, account => account.PushToken = request.DeviceToken);
        return null;
    }

    /// <summary>Old events make room when the server starts.</summary>
    public void Start()
    {
        _store.Write("DELETE FROM events WHERE number <= (SELECT MAX(number) FROM events) - 100000");
        _store.Commit();
    }

    private Account Change(string id, Action<Account> change)
    {
        var account = _book.Get(id);
        change(account);
        _book.Save(account);
        return account;
    }

    private static Dictionary<string, UserDataRecord> Records(Account account, List<string>? keys, bool isOwn) =>
        account.Data.Where(pair => (keys is null || keys.Contains(pair.Key)) && (isOwn || PublicData.Contains(pair.Key)))
            .ToDictionary(pair => pair.Key, pair => new UserDataRecord { Value = pair.Value });
}
