using Thornmaw.Client;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>Shows what each killstreak is worth to a player who does nothing but earn and call it.</summary>
internal static class KillstreakTrial
{
    private const int ChargeUnit = 1000;

    private readonly record struct Result(bool Won, int Calls, double Damage);

    /// <param name="name">One killstreak, "all", or null for none.</param>
    public static KillstreakData[] Named(string? name)
    {
        KillstreakData[] named = [.. BotMatch.Killstreaks.Where(killstreak => name == "all" || killstreak.Name == name)];
        return name == null || named.Length > 0
            ? named
            : throw new ArgumentException($"There is no killstreak '{name}', only {string.Join(", ", BotMatch.Killstreaks.Select(known => known.Name))}.");
    }

    /// <param name="botWins">How many of the same matches the first seat won with its bot.</param>
    public static void Show(MatchBatch batch, KillstreakData[] killstreaks, int botWins)
    {
        Console.WriteLine($"{"a farmer with",-18}{"won",6}{"the bot",9}{"calls",7}{"damage a call",15}{$"per {ChargeUnit} charge",17}");
        foreach (var killstreak in killstreaks)
        {
            var results = batch.Play(config => Play(config, killstreak));
            var damage = results.Sum(result => result.Damage) / Math.Max(1, results.Sum(result => result.Calls));
            Console.WriteLine(
                $"{killstreak.Name,-18}{100.0 * results.Count(result => result.Won) / batch.Count,5:0}%{100.0 * botWins / batch.Count,8:0}%"
                + $"{results.Average(result => result.Calls),7:0.0}{damage,15:0}{damage * ChargeUnit / (double)killstreak.requirement,17:0}");
        }
    }

    private static Result Play(RuntimeConfig config, KillstreakData killstreak)
    {
        BotMatch.SeatPlayer(config, (HeroData)config.aiPlayers![0]!.CharacterData.Instance!, killstreak);
        var (calls, damage) = (0, 0.0);
        var run = new MatchRun(config, rollback: 0) { Players = [new FarmingPlayer(0)], Watcher = Count };
        run.Play();
        return new(run.Winner == Team.Blue, calls, damage);

        void Count(Frame frame)
        {
            for (var raised = frame.EventsHead; raised != null; raised = raised.Next)
            {
                if (raised is EventKillstreakSpawnedEvent)
                    calls++;
                else if (raised is EventOnCharacterDamaged { Ability.Asset: KillstreakAbilityData } hit && hit.Damage > 0)
                    damage += (double)hit.Damage;
            }
        }
    }
}
