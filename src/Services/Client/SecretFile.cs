using System.Security.Cryptography;
using System.Text;

namespace Thornmaw.Services;

/// <summary>A secret that this installation made for itself, kept where only its user can read it.</summary>
public static class SecretFile
{
    /// <exception cref="IOException">The file can't be read or created.</exception>
    public static string ReadOrCreate(string path)
    {
        try
        {
            if (File.Exists(path) && File.ReadAllText(path).Trim() is { Length: >= 32 } known)
                return known;
            var secret = Convert.ToHexString(RandomNumberGenerator.GetBytes(32));
            Write(path, secret);
            return secret;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            throw new IOException(
                $"{path} is the key to your account, and can't be read or made: {fault.Message}\n"
                + "See that the file and its folder belong to you, and that the disk has room.",
                fault);
        }
    }

    public static void Write(string path, string secret) => PrivateFile.Write(path, Encoding.UTF8.GetBytes(secret));
}
