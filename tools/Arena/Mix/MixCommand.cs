using System.Globalization;
using Thornmaw.Client;
using Thornmaw.Engine;

namespace Thornmaw.Arena;

/// <summary>Records a match for those who change its sounds, and says how loud its parts are.</summary>
internal static class MixCommand
{
    public const string Help = "FOLDER [--seed N]: a match as WAV files, music, effects and voices apart, and how loud they are";

    public static int Run(string[] args)
    {
        if (args.Length is not (1 or 3) || args[0].StartsWith('-') || args.Length == 3 && args[1] != "--seed")
            throw new ArgumentException($"Usage: arena mix {Help}");
        Directory.CreateDirectory(args[0]);
        Log.MinimumLevel = LogLevel.Error;
        using var recording = new Recording(args[0]);
        recording.Nexus(BotMatch.Heroes.First());
        // Skins fight like their heroes.
        foreach (var hero in BotMatch.Heroes.DistinctBy(static hero => hero.BasicAbility.Instance))
            recording.Attack(hero);
        recording.Match(args.Length == 3 ? int.Parse(args[2], CultureInfo.InvariantCulture) : 1);
        return 0;
    }
}
