using System.Security.Cryptography;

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

    public static void Write(string path, string secret)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using var writer = new StreamWriter(path, options);
        writer.Write(secret);
    }
}
