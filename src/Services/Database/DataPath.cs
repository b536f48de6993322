using System.Security.Cryptography;

namespace Thornmaw.Services;

/// <summary>Paths are keys with slashes between them.</summary>
internal static class DataPath
{
    private const string Letters = "-0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ_abcdefghijklmnopqrstuvwxyz";
    private const int MaxKeyLength = 128;

    private static readonly Lock Gate = new();
    private static long _lastTime;

    public static string[] Split(string path)
    {
        var keys = path.Split('/', StringSplitOptions.RemoveEmptyEntries);
        if (keys.Length > Limits.ValueDepth)
            throw new FormatException($"The path '{path}' is too deep.");
        foreach (var key in keys)
            CheckKey(key);
        return keys;
    }

    public static string Join(params IEnumerable<string> keys) => string.Join('/', keys);

    /// <summary>One of the two lies at or below the other, so a change of either concerns both.</summary>
    public static bool Overlap(ReadOnlySpan<string> a, ReadOnlySpan<string> b) => a.StartsWith(b) || b.StartsWith(a);

    public static void CheckKey(string key)
    {
        if (key.Length is 0 or > MaxKeyLength || key.AsSpan().IndexOfAny("./#$[]") >= 0 || key.Any(char.IsControl))
            throw new FormatException($"'{key}' cannot be a key: it may hold none of . / # $ [ ] and no more than {MaxKeyLength} letters.");
    }

    /// <summary>A new key that no other machine makes, and that sorts after all earlier ones.</summary>
    public static string NewKey()
    {
        long time;
        lock (Gate)
            time = _lastTime = Math.Max(_lastTime + 1, DateTimeOffset.UtcNow.ToUnixTimeMilliseconds());
        Span<char> key = stackalloc char[20];
        for (var i = 7; i >= 0; i--, time >>= 6)
            key[i] = Letters[(int)(time & 63)];
        for (var i = 8; i < key.Length; i++)
            key[i] = Letters[RandomNumberGenerator.GetInt32(64)];
        return new string(key);
    }
}
