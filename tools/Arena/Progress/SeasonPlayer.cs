using Thornmaw.Services;

namespace Thornmaw.Arena;

/// <summary>A match that has been played to its end, and what was done in it.</summary>
internal sealed record SampleMatch(MatchPlayback Playback, Deed[] Deeds);

/// <summary>Where a player stands in the evening.</summary>
internal sealed record DayReport(int Day, int Gold, int Gems, int Heroes, bool HasPass, int PassLevel, int Tier);

/// <summary>One player on a server of its own, who opens chests and buys as the game does. The matches are samples.</summary>
internal sealed class SeasonPlayer : IDisposable
{
    private const int MatchesADay = 3;

    private readonly DrivenClock _clock = new();
    private readonly ServerContent _content;
    private readonly ServiceCore _core;
    private readonly ServiceClient _client;
    private readonly Random _random;
    private int _matches;

    public SeasonPlayer(ServerContent content, int seed)
    {
        (_content, _random) = (content, new Random(seed));
        _core = new(new() { Content = content, Time = _clock, IsDriven = true });
        _client = new(ServerRoute.InProcess(() => _core), _clock);
        Await(done => _client.Accounts.SignIn(new() { Credential = Guid.NewGuid().ToString(), CreateAccount = true }, _ => done(true), _ => done(false)));
        foreach (var script in (string[])["OnLogin_InitPlayerStatistics", "OnLogin_InitPlayerData", "OnLogin_InitPlayerInventory"])
            TryRun(script);
    }

    private Account Account => _core.World.Book.Get(_client.Accounts.BackendId);

    public MatchExchange NewExchange() => new(_core.Relay.Inputs, new int[RoomOptions.MatchSize], null, _clock);

    public DayReport PlayDay(int day, SampleMatch[] samples, bool buysPass)
    {
        TryRun("RequestDailyChest");
        for (var match = 0; match < MatchesADay; match++)
            PlayMatch(samples[_random.Next(samples.Length)], score: _matches++ % 2);
        while (TryRun("RequestBattleChest"))
            continue;

        var heroes = _content.Store("skins").FindAll(offer => _content.HeroOf(offer.ItemId) == offer.ItemId);
        heroes.ForEach(hero => TryBuy("skins", hero));
        if (buysPass)
            TryBuy("season", _content.Store("season")[0]);
        _clock.Advance(TimeSpan.FromDays(1));

        var account = Account;
        return new(day, account.Currencies["GO"], account.Currencies["GE"], heroes.Count(hero => account.Owns(hero.ItemId)),
            account.Owns("battle_pass"), account.DataOr("PassLevel", 0), account["MaxTier"]);
    }

    public void Dispose()
    {
        _client.Disconnect();
        _core.Dispose();
    }

    private void PlayMatch(SampleMatch sample, double score)
    {
        var outcome = sample.Playback.Outcome!;
        var seat = outcome.Heroes.Where(hero => outcome.ScoreOf(hero.Team) == score).OrderBy(_ => _random.Next()).First().Seat;
        var account = Account;
        var match = new RefereedMatch(NewExchange(), sample.Playback, $"Match {_matches}", account["Tier"], account["ELO"],
            [new(seat, account.Id, account["ELO"])], [.. outcome.Heroes.Select(hero => hero.Skin)])
        { Outcome = outcome };
        match.Unbooked.AddRange(sample.Deeds);
        _core.Post(() =>
        {
            var bookkeeper = new MatchBookkeeper(_core.World);
            bookkeeper.Begin(account, match.Id);
            bookkeeper.Book(match);
        });
        if (!TryRun("ParseEndGameStatsAndRewardSingle"))
            throw new InvalidDataException("The server did not pay for a match.");
    }

    private void TryBuy(string store, StoreItem offer)
    {
        var (currency, price) = offer.VirtualCurrencyPrices.Single();
        var request = new PurchaseRequest { StoreId = store, ItemId = offer.ItemId, VirtualCurrency = currency, Price = (int)price };
        if (!Account.Owns(offer.ItemId))
            Await(done => _client.Accounts.Call<PurchaseResult>("PurchaseItem", request, _ => done(true), _ => done(false)));
    }

    private bool TryRun(string script) => Await(done => _client.Accounts.RunScript(script, null, result => done(result.Error is null), _ => done(false)));

    private bool Await(Action<Action<bool>> request)
    {
        bool? wasGranted = null;
        request(answer => wasGranted = answer);
        while (wasGranted is null)
        {
            _clock.Advance(TimeSpan.FromSeconds(1));
            _core.Step();
            _client.Dispatch();
        }
        return wasGranted.Value;
    }
}
