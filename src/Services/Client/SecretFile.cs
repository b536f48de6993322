using System.Security.Cryptography;
using System.Text;

namespace Thornmaw.Services;

/// <summary>A secret that this installation made for itself, kept where only its user can read it.</summary>
public static class SecretFile
{
    public static string ReadOrCreate(string path)
    {
        if (File.Exists(path) && File.ReadAllText(path).Trim() is { Length: >= 32 } known)
            return known;
        var secret = Convert.ToHexString(RandomNumberGenerator.GetBytes(32));
        Write(path, secret);
        return secret;
    }

    public static void Write(string path, string secret) => PrivateFile.Write(path, Encoding.UTF8.GetBytes(secret));
}
