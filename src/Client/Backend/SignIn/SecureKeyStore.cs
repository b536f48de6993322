using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Keeps tokens in files that only the player's own user can read.</summary>
public static class SecureKeyStore
{
    public const string AppleSignInToken = "AppleSignInToken";

    /// <summary>Empty when nothing is stored under the key.</summary>
    public static string Get(string key) => File.Exists(PathOf(key)) ? File.ReadAllText(PathOf(key)) : "";

    public static void Set(string key, string value) => SecretFile.Write(PathOf(key), value);

    private static string PathOf(string key) => Path.Combine(Application.PersistentFolder, "keys", key);
}
