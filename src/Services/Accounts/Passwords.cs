using System.Globalization;
using System.Security.Cryptography;

namespace Thornmaw.Services;

/// <summary>Hashes passwords. That is slow on purpose, so it never runs on the thread that answers requests.</summary>
internal static class Passwords
{
    public const int MinLength = 8;

    private const int Rounds = 210_000;

    /// <summary>Stands in for an unknown address, so that the time of the answer doesn't tell which addresses are known.</summary>
    private static readonly string Nobody = Write(new byte[16], new byte[32]);

    public static string Hash(string password)
    {
        var salt = RandomNumberGenerator.GetBytes(16);
        return Write(salt, Derive(password, salt, Rounds));
    }

    public static bool Matches(string password, string? hash)
    {
        var parts = (hash ?? Nobody).Split('.');
        var derived = Derive(password, Convert.FromBase64String(parts[1]), int.Parse(parts[0], CultureInfo.InvariantCulture));
        return CryptographicOperations.FixedTimeEquals(derived, Convert.FromBase64String(parts[2]));
    }

    private static string Write(byte[] salt, byte[] derived) => $"{Rounds}.{Convert.ToBase64String(salt)}.{Convert.ToBase64String(derived)}";

    private static byte[] Derive(string password, byte[] salt, int rounds) => Rfc2898DeriveBytes.Pbkdf2(password, salt, rounds, HashAlgorithmName.SHA256, 32);
}
