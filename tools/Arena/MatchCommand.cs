using System.Text.Json;
using Thornmaw.Client;
using Thornmaw.Lockstep;
using Thornmaw.Services;

namespace Thornmaw.Arena;

/// <summary>Plays a match of bots without a window, as fast as the machine can.</summary>
internal static class MatchCommand
{
    public const string Help =
        "plays a match of bots: [--seed N] [--map NAME] [--tier NAME] [--rollback TICKS] [--story] [--json]; or a tutorial: --mission [NAME]"
        + "\n            [--idle] [--manner eager|astray|raiding]";

    public static int Run(string[] args)
    {
        var options = Options.Parse(args);
        var log = new MatchLog();
        MatchContent.Load();
        if (options.IsMission)
            return MissionRun.Play(options.Mission, options.Seed, options.Manner) && log.Errors == 0 ? 0 : 1;

        var run = new MatchRun(BotMatch.Create(options.Seed, options.Map, tier: options.Tier), options.Rollback);
        SimulationLog.Muted = true;
        run.Play();
        SimulationLog.Muted = false;
        var expected = run.Checksum;
        var story = options.Story ? new MatchStory() : null;
        run.Play((tick, state) => Console.WriteLine($"{Time(tick)}  {state}"), story);

        if (run.Checksum != expected)
            SimulationLog.Error("The same match ended differently when it was played a second time.");

        Console.WriteLine($"winner       {run.Winner?.ToString() ?? "nobody in time"}");
        Console.WriteLine($"length       {Time(run.Ticks)} ({run.Ticks} ticks)");
        Console.WriteLine($"checksum     {run.Checksum:x16}");
        Console.WriteLine($"content      {ContentFingerprint.Current}");
        Console.WriteLine($"speed        {run.Speed:0} times real time, slowest tick {run.SlowestTickMs:0.00} ms");
        Console.WriteLine($"allocated    {run.AllocatedBytes} bytes");
        log.Summarise();
        if (options.Json)
        {
            Console.WriteLine(JsonSerializer.Serialize(new
            {
                seed = options.Seed,
                winner = run.Winner?.ToString(),
                ticks = run.Ticks,
                checksum = run.Checksum.ToString("x16"),
                speed = Math.Round(run.Speed, 1),
                slowestTickMs = Math.Round(run.SlowestTickMs, 3),
                allocatedBytes = run.AllocatedBytes,
                errors = log.Errors,
            }));
        }
        return run.Winner == null || log.Errors > 0 ? 1 : 0;
    }

    private static string Time(int tick) => TimeSpan.FromSeconds(tick / (double)MatchRun.TicksPerSecond).ToString(@"mm\:ss\.f");

    private sealed record Options(
        int Seed, string? Map, int Rollback, bool Story, bool Json, bool IsMission, string? Mission, MissionManner Manner, string? Tier = null)
    {
        public static Options Parse(string[] args)
        {
            var options = new Options(1, null, 0, false, false, false, null, MissionManner.Obedient);
            for (var i = 0; i < args.Length; i++)
            {
                options = args[i] switch
                {
                    "--seed" => options with { Seed = Number(args, ++i) },
                    "--map" => options with { Map = Text(args, ++i) },
                    "--tier" => options with { Tier = Text(args, ++i) },
                    "--rollback" => options with { Rollback = Number(args, ++i) },
                    "--story" => options with { Story = true },
                    "--mission" when i + 1 < args.Length && !args[i + 1].StartsWith('-') => options with { IsMission = true, Mission = args[++i] },
                    "--mission" => options with { IsMission = true },
                    "--idle" => options with { Manner = MissionManner.Idle },
                    "--manner" => options with { Manner = MannerOf(Text(args, ++i)) },
                    "--json" => options with { Json = true },
                    _ => throw new ArgumentException($"'{args[i]}' is no option. The command {Help}"),
                };
            }
            return options;
        }

        private static MissionManner MannerOf(string name) =>
            Enum.TryParse<MissionManner>(name, ignoreCase: true, out var manner) ? manner : throw new ArgumentException($"There is no manner '{name}'.");

        private static int Number(string[] args, int at) =>
            int.TryParse(Text(args, at), out var number) ? number : throw new ArgumentException($"{args[at - 1]} needs a number, not '{args[at]}'.");

        private static string Text(string[] args, int at) =>
            at < args.Length ? args[at] : throw new ArgumentException($"{args[at - 1]} needs a value behind it.");
    }
}
