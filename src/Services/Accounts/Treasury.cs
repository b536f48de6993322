namespace Thornmaw.Services;

/// <summary>Gives and takes what players own. It alone changes balances and inventories.</summary>
internal sealed class Treasury(ServerContent content, TimeProvider time)
{
    public static bool TrySpend(Account account, string currency, int amount)
    {
        var balance = account.Currencies.GetValueOrDefault(currency);
        if (amount < 0 || balance < amount)
            return false;
        account.Currencies[currency] = balance - amount;
        return true;
    }

    public static void Spend(Account account, string currency, int amount)
    {
        if (amount < 0)
            throw new RefusedException(ServiceError.InvalidRequest, "An amount cannot be below zero.");
        if (!TrySpend(account, currency, amount))
            throw new RefusedException(ServiceError.InsufficientFunds, "Insufficient funds");
    }

    /// <summary>What the player owns, without items that the catalogue no longer has: these are kept for the day on which they return.</summary>
    public List<ItemInstance> InventoryOf(Account account) => account.Inventory.FindAll(item => content.FindGood(item.ItemId) is not null);

    /// <returns>What was paid.</returns>
    public List<ChestReward> Grant(Account account, IEnumerable<ChestReward> rewards) => [.. rewards.Select(reward => Grant(account, reward))];

    /// <returns>What was paid: the reward, or the price of an item that is owned already.</returns>
    public ChestReward Grant(Account account, ChestReward reward)
    {
        if (reward.Type == RewardType.Currency)
            AddCurrency(account, reward.Id, reward.Value);
        else if (RefundOf(account, reward.Id) is { } refund)
            return Grant(account, refund);
        else
            for (var i = 0; i < Math.Max(reward.Value, 1); i++)
                GrantItem(account, reward.Id);
        return reward;
    }

    /// <summary>Pays the shares of the last match that are due and weren't paid yet, so calling it again does no harm.</summary>
    public void PayLastMatch(Account account)
    {
        var match = account.LastMatch!;
        for (var due = match.HasVideo ? 2 : 1; match.SharesPaid < due; match.SharesPaid++)
            Grant(account, match.Rewards);
    }

    /// <summary>
    /// Adds an item to the inventory, with the contents of its bundle. A pack that holds only currency is turned into it at
    /// once. An item that is owned already and doesn't stack isn't added; inside a bundle, its price is paid instead.
    /// </summary>
    public List<ItemInstance> GrantItem(Account account, string itemId, string? parent = null, StoreItem? price = null)
    {
        var item = content.FindGood(itemId) ?? throw new RefusedException(ServiceError.ItemNotFound, $"There is no item '{itemId}'.");
        var granted = new List<ItemInstance>();
        var bundle = item.Bundle;
        var isPack = bundle is not null && bundle.BundledItems.Count == 0;
        if (!isPack && (item.IsStackable || !account.Owns(itemId)))
        {
            var (currency, amount) = price?.VirtualCurrencyPrices.FirstOrDefault() ?? default;
            granted.Add(new ItemInstance
            {
                ItemId = itemId,
                ItemInstanceId = AccountBook.NewId(8),
                ItemClass = item.ItemClass,
                DisplayName = item.DisplayName,
                CatalogVersion = item.CatalogVersion,
                BundleContents = bundle?.BundledItems,
                BundleParent = parent,
                PurchaseDate = time.GetUtcNow().UtcDateTime,
                UnitCurrency = currency,
                UnitPrice = amount,
            });
            account.Inventory.AddRange(granted);
        }
        foreach (var (currency, amount) in bundle?.BundledVirtualCurrencies ?? [])
            AddCurrency(account, currency, (int)Math.Min(amount, int.MaxValue));
        foreach (var inner in bundle?.BundledItems.Where(inner => inner != itemId) ?? [])
        {
            if (RefundOf(account, inner) is { } refund)
                Grant(account, refund);
            else
                granted.AddRange(GrantItem(account, inner, parent: granted.FirstOrDefault()?.ItemInstanceId));
        }
        return granted;
    }

    /// <summary>What a player gets for an item owned already: its price; null when it can be given or isn't on sale.</summary>
    private ChestReward? RefundOf(Account account, string itemId)
    {
        if (!account.Owns(itemId) || content.FindGood(itemId) is not { IsStackable: false } || content.FindOffer(itemId) is not { } offer)
            return null;
        var (currency, price) = offer.VirtualCurrencyPrices.Single();
        return new() { Id = currency, Value = (int)price, InPlaceOf = itemId };
    }

    private static void AddCurrency(Account account, string currency, int amount)
    {
        var sum = (long)account.Currencies.GetValueOrDefault(currency) + Math.Max(amount, 0);
        account.Currencies[currency] = (int)Math.Min(sum, int.MaxValue);
    }
}
