using SDL;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>The engine's keys by the codes that SDL gives to the places on a keyboard.</summary>
internal static class KeyCodes
{
    private static readonly Key[] Keys = new Key[(int)SDL_Scancode.SDL_SCANCODE_COUNT];

    static KeyCodes()
    {
        var otherNames = new Dictionary<Key, string>
        {
            [Key.Equal] = "EQUALS",
            [Key.LeftShift] = "LSHIFT",
            [Key.RightShift] = "RSHIFT",
            [Key.LeftControl] = "LCTRL",
            [Key.RightControl] = "RCTRL",
            [Key.LeftAlt] = "LALT",
            [Key.RightAlt] = "RALT",
            [Key.LeftSuper] = "LGUI",
            [Key.RightSuper] = "RGUI",
            [Key.NumLock] = "NUMLOCKCLEAR",
            [Key.Menu] = "APPLICATION",
            [Key.KeypadDecimal] = "KP_PERIOD",
            [Key.KeypadSubtract] = "KP_MINUS",
            [Key.KeypadAdd] = "KP_PLUS",
            [Key.KeypadEqual] = "KP_EQUALS",
        };
        foreach (var key in Enum.GetValues<Key>().Where(static key => key != Key.None))
        {
            var name = otherNames.GetValueOrDefault(key) ?? key.ToString().ToUpperInvariant().Replace("DIGIT", "").Replace("KEYPAD", "KP_");
            Keys[(int)Enum.Parse<SDL_Scancode>($"SDL_SCANCODE_{name}")] = key;
        }
    }

    public static Key KeyOf(SDL_Scancode code) => (uint)code < Keys.Length ? Keys[(int)code] : Key.None;

    /// <summary>Notes what is printed on the keys, in the layout that the system uses now.</summary>
    public static void ReadLayout()
    {
        for (var code = 0; code < Keys.Length; code++)
        {
            if (Keys[code] is >= Key.A and <= Key.Z or >= Key.Apostrophe and <= Key.International3)
                KeyboardLayout.Set(Keys[code], TypedBy((SDL_Scancode)code));
        }

        // As for key events: on a keyboard of another script every letter key then counts as the US one, also where it types a comma.
        // The key beside left Shift has no US one, and keeps its own sign.
        static char TypedBy(SDL_Scancode code) => Typed(code, asEvent: true) is not '\0' and var typed ? typed : Typed(code, asEvent: false);

        static char Typed(SDL_Scancode code, bool asEvent) =>
            SDL3.SDL_GetKeyFromScancode(code, SDL_Keymod.SDL_KMOD_NONE, asEvent) is var typed and <= (SDL_Keycode)char.MaxValue ? (char)typed : '\0';
    }
}
