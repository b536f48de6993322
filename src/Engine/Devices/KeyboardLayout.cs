namespace Thornmaw.Engine;

/// <summary>
/// What is printed on the player's keys. Controls go by place, so that the four for walking lie together on every keyboard;
/// prompts and the clipboard's shortcuts go by what is printed.
/// </summary>
public static class KeyboardLayout
{
    private static readonly Dictionary<Key, char> Printed = [];

    /// <summary>Grows with each change, so that prompts that are on the screen can follow it.</summary>
    public static int Version { get; private set; }

    /// <summary>Notes what a key types. Keyboards of other scripts have the US letters printed as well, and keep those.</summary>
    public static void Set(Key key, char typed)
    {
        Version++;
        if (typed is > ' ' and < '\u0250' && !char.IsControl(typed))
            Printed[key] = char.ToUpperInvariant(typed);
        else
            Printed.Remove(key);
    }

    /// <summary>The character printed on a key, or null where the key's own name says it.</summary>
    public static char? PrintedOn(Key key) => Printed.TryGetValue(key, out var printed) ? printed : null;

    /// <summary>The key that has a capital letter from A to Z printed on it.</summary>
    public static Key KeyOf(char letter)
    {
        foreach (var (key, printed) in Printed)
        {
            if (printed == letter)
                return key;
        }
        return Key.A + (letter - 'A');
    }

    internal static void Clear() => Printed.Clear();
}
