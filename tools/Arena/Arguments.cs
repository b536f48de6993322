namespace Thornmaw.Arena;

/// <summary>The words behind a command's name.</summary>
internal static class Arguments
{
    /// <summary>Refuses what the command would pass over.</summary>
    /// <param name="options">Each has a value behind it.</param>
    /// <param name="switches">Each stands alone.</param>
    public static void Check(string[] args, string usage, string[] options, params string[] switches)
    {
        for (var i = 0; i < args.Length; i++)
            if (!switches.Contains(args[i]) && (!options.Contains(args[i]) || ++i == args.Length))
                throw new ArgumentException($"Not understood: {args[Math.Min(i, args.Length - 1)]}\nUsage: arena {usage}");
    }
}
