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

    public void Grant(Account account, IEnumerable<ChestReward> rewards)
    {
        foreach (var reward in rewards)
            Grant(account, reward);
    }

    public void Grant(Account account, ChestReward reward)
    {
        if (reward.Type == RewardType.Currency)
            AddCurrency(account, reward.Id, reward.Value);
        else
            for (var i = 0; i < Math.Max(reward.Value, 1); i++)
                GrantItem(account, reward.Id);
    }

    /// <summary>
    /// Puts an item into the inventory, and what it holds with it. An item that is nothing but currency turns into it at
    /// once; one that is owned already and does not stack is not given twice.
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
        foreach (var inner in bundle?.BundledItems ?? [])
            if (inner != itemId)
                granted.AddRange(GrantItem(account, inner, parent: granted.FirstOrDefault()?.ItemInstanceId));
        return granted;
    }

    private static void AddCurrency(Account account, string currency, int amount)
    {
        var sum = (long)account.Currencies.GetValueOrDefault(currency) + Math.Max(amount, 0);
        account.Currencies[currency] = (int)Math.Min(sum, int.MaxValue);
    }
}
