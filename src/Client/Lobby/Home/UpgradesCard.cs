using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>Tells at home and after a match how many upgrades the player's gold would buy.</summary>
public sealed class UpgradesCard : View
{
    public Text Line = null!;
    public SceneObject Dot = null!;

    [Inject] public PlayerAccountData Account { get; set; } = null!;

    protected override void OnInjected()
    {
        Listen(Account.OnModCostsChanged, Refresh, Until.Destroyed);
        Listen(Account.OnPlayerAccountDataChanged, Refresh, Until.Destroyed);
        Refresh();
    }

    private void Refresh()
    {
        if (Account.IsSavingForFirstHero)
        {
            Dot.SetActive(false);
            Line.Value = "For all your heroes";
            return;
        }
        if (Account.ModCosts is not { } table)
            return;
        var ranks = Account.Mods;
        int[] prices =
        [
            .. Left(table.healthTable, ranks.Health), .. Left(table.speedTable, ranks.Speed),
            .. Left(table.attackTable, ranks.Attack), .. Left(table.armorTable, ranks.Armor),
        ];
        var gold = Account.BalanceOf(CurrencyKeys.Gold);
        var withinReach = prices.Order().TakeWhile(price => (gold -= price) >= 0).Count();
        Dot.SetActive(withinReach > 0);
        Line.Value = withinReach switch
        {
            0 when prices.Length == 0 => "All ranks reached",
            0 => $"Next rank: {prices.Min():N0} gold",
            1 => "1 rank within reach",
            _ => $"{withinReach} ranks within reach",
        };

        static IEnumerable<int> Left(ModOption[]? options, int rank) => from option in options ?? [] where option.Amount > rank select option.Cost;
    }
}
