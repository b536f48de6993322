using System.Diagnostics;
using System.Text.Json;
using Thornmaw.Client;
using Thornmaw.Lockstep;

namespace Thornmaw.Arena;

/// <summary>Plays whole matches through the real relay and session over bad links, to find what only shows once in many hours.</summary>
internal static class SoakCommand
{
    public const string Help = "N [--seed FIRST] [--threads N]  plays N network matches with lag, loss, drops and rejoins; the last line is JSON";

    public static int Run(string[] args)
    {
        if (args is not [var count, ..] || !int.TryParse(count, out var matches) || matches < 1)
            throw new ArgumentException($"Usage: arena soak {Help}");
        Arguments.Check(args[1..], $"soak {Help}", ["--seed", "--threads"]);
        var (firstSeed, threads) = (Option("--seed", 1), Option("--threads", Environment.ProcessorCount));
        MatchContent.Load();
        var (finished, desyncs, errors) = (0, 0, 0);
        SimulationLog.OnError = Fault;
        SimulationLog.OnException = exception => Fault(exception.ToString());

        var watch = Stopwatch.StartNew();
        Parallel.For(firstSeed, firstSeed + matches, new() { MaxDegreeOfParallelism = threads }, seed =>
        {
            using var match = new SoakMatch(seed, text => Fault($"Seed {seed}: {text}"));
            match.Play();
            Interlocked.Add(ref finished, match.IsFinished ? 1 : 0);
            Interlocked.Add(ref desyncs, match.IsDesynced ? 1 : 0);
            Console.WriteLine($"seed {seed}: {match}");
        });
        Console.WriteLine($"{watch.Elapsed.TotalSeconds:F0} s on {threads} threads");
        Console.WriteLine(JsonSerializer.Serialize(new { matches, finished, desyncs, errors }));
        return finished == matches && desyncs + errors == 0 ? 0 : 1;

        void Fault(string text)
        {
            Interlocked.Increment(ref errors);
            Console.Error.WriteLine(text);
        }

        int Option(string name, int otherwise) => Array.IndexOf(args, name) switch
        {
            < 0 => otherwise,
            var at when int.TryParse(args.ElementAtOrDefault(at + 1), out var value) && value > 0 => value,
            _ => throw new ArgumentException($"{name} needs a number above 0."),
        };
    }
}
