namespace Thornmaw.Client;

/// <summary>The names of size profiles, each made once: fights ask for them many times a second.</summary>
internal static class ProfileNames
{
    private static readonly Dictionary<(string, string), string> Known = [];

    /// <param name="category">The size of the body, such as "large".</param>
    /// <param name="strength">The class of the damage, such as "heavy".</param>
    public static string Of(string category, string strength) =>
        Known.TryGetValue((category, strength), out var name) ? name : Known[(category, strength)] = $"{category}_{strength}";
}
