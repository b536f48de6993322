using System.Text.RegularExpressions;

namespace Thornmaw.Services;

/// <summary>What players and bots may be called. Nobody passes for another by a letter that can't be seen.</summary>
public static partial class NameRules
{
    public const int MaxLength = 16;

    [GeneratedRegex(@"^[a-zA-Z0-9]+([ ][a-zA-Z0-9]+)*\z")]
    private static partial Regex WordsOfLettersAndDigits { get; }

    /// <summary>Why nobody can have the name, for the player to read; nothing when it is fit.</summary>
    public static string? FaultOf(string? name) =>
        string.IsNullOrWhiteSpace(name) ? "You can't have a blank name"
        : name.Length > MaxLength ? "That name is too long!"
        : !WordsOfLettersAndDigits.IsMatch(name) ? "Only Alphanumeric characters and single spaces are allowed"
        : null;

    /// <summary>What a client calls a bot, as far as a player could be called so.</summary>
    internal static string OfBot(string? name) => string.Concat((name ?? "").Take(MaxLength)) is var bot && FaultOf(bot) is null ? bot : "Bot";
}
