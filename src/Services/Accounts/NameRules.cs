using System.Text.RegularExpressions;

namespace Thornmaw.Services;

/// <summary>What players and bots may be called: plain letters, digits and single spaces, so nothing hides in a name.</summary>
public static partial class NameRules
{
    public const int MaxLength = 16;

    /// <summary>The digits that the server puts behind each name, to tell it from others.</summary>
    public const int SuffixLength = 5;

    /// <summary>What the server calls everybody who has chosen no name yet.</summary>
    public const string GivenName = "Guest";

    [GeneratedRegex(@"^[a-zA-Z0-9]+([ ][a-zA-Z0-9]+)*\z")]
    private static partial Regex WordsOfLettersAndDigits { get; }

    /// <summary>Why the name isn't allowed, as a message for the player; null when it is allowed.</summary>
    public static string? FaultOf(string? name) =>
        string.IsNullOrWhiteSpace(name) ? "You can't have a blank name"
        : name.Length > MaxLength ? "That name is too long!"
        : !WordsOfLettersAndDigits.IsMatch(name) ? "Only Alphanumeric characters and single spaces are allowed"
        : null;

    /// <summary>A client's name for a bot, cut to the allowed length; "Bot" when no player could have that name.</summary>
    internal static string OfBot(string? name) => string.Concat((name ?? "").Take(MaxLength)) is var bot && FaultOf(bot) is null ? bot : "Bot";
}
