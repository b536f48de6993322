using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Services;

/// <summary>
/// The server's own run of a match, from the configuration and the confirmed inputs that every client has too. It goes on
/// from where it last stopped, so little is left to do when the end is reported. Only the referee's worker touches it.
/// </summary>
internal sealed unsafe class MatchPlayback(MatchExchange exchange, RuntimeConfig config, ServerContent content)
{
    private const int LongestPlayOutTicks = 20 * 60 * MatchExchange.TicksPerSecond;

    private readonly ConfirmedInputs _confirmed = new(config.MaxPlayers);
    private readonly InputSet _inputs = new(config.MaxPlayers);
    private readonly SteeringWatch _watch = new(config.MaxPlayers);
    private readonly int[] _upgrades = new int[config.MaxPlayers];
    private readonly List<Deed> _deeds = [];
    private AssetDatabase? _assets;
    private Frame? _frame;

    /// <summary>The last tick that was played.</summary>
    public int Tick => _frame?.Number ?? 0;

    /// <summary>Null while the match runs.</summary>
    public MatchOutcome? Outcome { get; private set; }

    /// <summary>Plays all that is confirmed, or up to the end. Returns what the players did on the way.</summary>
    public Deed[] PlayOn()
    {
        _deeds.Clear();
        PlayWhile(TryReadInputs);
        return [.. _deeds];
    }

    /// <summary>How the match would have ended with bots in the seats of all who have gone.</summary>
    public MatchOutcome? PlayOutAbandoned()
    {
        var abandonedTick = Tick;
        _inputs.Clear();
        PlayWhile(() => Tick < abandonedTick + LongestPlayOutTicks);
        return Outcome;
    }

    private void PlayWhile(Func<bool> hasInputs)
    {
        // A client in the same process uses its own content, and logs the same ticks itself.
        using var scope = AssetDatabase.UseOnThisThread(_assets ??= GameCatalogues.Merge(content, content.MatchAssets));
        var wasMuted = SimulationLog.Muted;
        SimulationLog.Muted = true;
        try
        {
            _frame ??= Start();
            while (Outcome is null && hasInputs())
                Simulate(_frame);
        }
        finally
        {
            SimulationLog.Muted = wasMuted;
        }
    }

    /// <summary>Plays a match of bots to its end, and counts their deeds as if players had done them.</summary>
    public Deed[] PlayBots()
    {
        _watch.TrustsBots = true;
        _frame = Start();
        while (Outcome is null)
            Simulate(_frame);
        return [.. _deeds];
    }

    private Frame Start()
    {
        var frame = new Frame(SystemSetup.CreateSystems(), config, FP.One / MatchExchange.TicksPerSecond) { IsVerified = true };
        frame.Start();
        frame.ReleaseEvents();
        return frame;
    }

    private bool TryReadInputs()
    {
        if (_confirmed.TryReadNext(_inputs))
            return true;
        exchange.CopyConfirmedTo(_confirmed);
        return _confirmed.TryReadNext(_inputs);
    }

    private void Simulate(Frame frame)
    {
        frame.Number++;
        frame.Inputs.CopyFrom(_inputs);
        try
        {
            frame.ReadInputs();
            frame.Simulate();
        }
        catch (Exception)
        {
            // The clients have logged this and play on from the half-finished tick, so the server must do the same.
        }
        for (var seat = 0; seat < config.MaxPlayers; seat++)
            if (HeroAt(frame, seat) is var hero && hero is not null)
                _watch.Look(frame, seat, hero);
        for (var raised = frame.EventsHead; raised is not null; raised = raised.Next)
            Observe(frame, raised);
        frame.ReleaseEvents();
    }

    private void Observe(Frame frame, SimulationEvent raised)
    {
        switch (raised)
        {
            case EventOnAbilityUsed used when SeatOf(frame, used.Character) is { } seat && used.Ability.Asset is { } ability:
                // Attacks that a hero repeats by itself on its target don't count as using an ability.
                var isMeant = ability.Guid != HeroAt(frame, seat)->CharacterData.BasicAbility.Guid || frame.GetCharacter(used.Target) is null;
                if (isMeant && _watch.IsInHand(seat))
                    _deeds.Add(new(seat, Deed.AbilityUsed, ability.Guid));
                break;
            case EventOnCharacterAppliedUpgrade applied when SeatOf(frame, applied.Character) is { } seat:
                NoteUpgrades(frame, seat, applied.AbilityNum);
                break;
            case EventOnCharacterAssist assist when SeatOf(frame, assist.Character) is { } seat:
                Note(seat, Deed.Assist, DataOf(frame, assist.killed)?.Guid ?? "");
                break;
            case EventOnCharacterDeath death when SeatOf(frame, death.Sender) is { } seat && death.Sender != death.Character:
                NoteKill(frame, seat, DataOf(frame, death.Character));
                break;
            case EventOnCampCaptured captured when SeatOf(frame, captured.killer) is { } seat:
                var camp = frame.GetCamp(captured.Camp);
                Note(seat, Deed.CampCaptured, camp is null ? "" : camp->CampData.Type().ToString());
                break;
            case EventOnGameEnded ended:
                Outcome = new(ended.WinningTeam, frame.Number, frame.Global->GameController.GameTimer.AsFloat, HeroesOf(frame));
                break;
        }
    }

    private void NoteKill(Frame frame, int seat, CharacterData? killed)
    {
        if (killed?.Type() == CharacterType.Hero)
            Note(seat, Deed.Kill, killed.Guid);
        else if (killed?.SubType() is CharacterSubType.Gate or CharacterSubType.ShieldGenerator or CharacterSubType.Nexus)
            Note(seat, Deed.ObjectiveDestroyed, killed.SubType().ToString());
    }

    /// <summary>The event is also raised for an upgrade that wasn't possible, so the hero's level is counted, which each upgrade raises by one.</summary>
    private void NoteUpgrades(Frame frame, int seat, int ability)
    {
        var level = HeroAt(frame, seat)->CharacterStatus.Stats.Level;
        for (; _upgrades[seat] < level; _upgrades[seat]++)
            if (_watch.IsInHand(seat))
                _deeds.Add(new(seat, Deed.AbilityUpgraded, $"{ability}"));
    }

    /// <summary>Notes deeds of players who steered lately: an idle one's hero may still finish what a bot has begun.</summary>
    private void Note(int seat, string name, string detail)
    {
        if (_watch.IsSteered(seat))
            _deeds.Add(new(seat, name, detail));
    }

    private List<HeroOutcome> HeroesOf(Frame frame)
    {
        var heroes = new List<HeroOutcome>();
        for (var seat = 0; seat < config.MaxPlayers; seat++)
        {
            var hero = HeroAt(frame, seat);
            if (hero is not null)
                heroes.Add(new(seat, hero->CharacterStatus.Team, hero->CharacterData.Guid, hero->CharacterStatus.Stats, _watch.HasPlayed(seat)));
        }
        return heroes;
    }

    /// <summary>Null for everything but heroes. Comparing the seat isn't enough, because a pet has its owner's.</summary>
    private int? SeatOf(Frame frame, EntityRefCharacter entity)
    {
        var character = frame.GetCharacter(entity);
        if (character is null)
            return null;
        int seat = character->Player;
        return (uint)seat < config.MaxPlayers && HeroAt(frame, seat) == character ? seat : null;
    }

    private static Character* HeroAt(Frame frame, int seat) =>
        seat < GameController.AllPlayersSize ? frame.GetCharacter(frame.Global->GameController.AllPlayers[seat]) : null;

    private static CharacterData? DataOf(Frame frame, EntityRefCharacter entity) =>
        frame.GetCharacter(entity) is var character && character is not null ? character->CharacterData : null;
}
