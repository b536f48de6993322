using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Thornmaw.Services;

/// <summary>Finds and keeps accounts, the credentials that open them and the names that they bear.</summary>
internal sealed class AccountBook(Store store, TimeProvider time)
{
    private const int PasswordRounds = 210_000;
    private const int MinPasswordLength = 8;

    public Account Get(string id) => Find(id) ?? throw new RefusedException(ServiceError.AccountNotFound, "There is no such player.");

    public Account? Find(string id) =>
        store.ReadText("SELECT document FROM accounts WHERE id = @1", id) is { } document ? Json.Read<Account>(document) : null;

    public void Save(Account account) =>
        store.Write("INSERT OR REPLACE INTO accounts VALUES (@1, @2)", account.Id, Json.Write(account));

    public Account Create()
    {
        var account = new Account { Id = NewId(8), EntityId = NewId(8), Created = time.GetUtcNow().UtcDateTime };
        Save(account);
        return account;
    }

    public string? FindByCredential(CredentialKind kind, string credential) =>
        store.ReadText("SELECT account FROM credentials WHERE kind = @1 AND key = @2", kind.ToString(), KeyOf(kind, credential));

    public List<CredentialKind> CredentialsOf(string account) =>
        [.. store.ReadRows("SELECT kind FROM credentials WHERE account = @1 ORDER BY kind", account).Select(row => Enum.Parse<CredentialKind>(row[0]!))];

    public void Link(string account, CredentialKind kind, string credential, string? password = null)
    {
        if (kind == CredentialKind.Email && (password?.Length ?? 0) < MinPasswordLength)
            throw new RefusedException(ServiceError.InvalidRequest, $"A password needs at least {MinPasswordLength} letters.");
        store.Write("INSERT OR REPLACE INTO credentials VALUES (@1, @2, @3, @4)", kind.ToString(), KeyOf(kind, credential), account, password is null
            ? null
            : Hash(password));
    }

    public void Unlink(string account, CredentialKind kind) =>
        store.Write("DELETE FROM credentials WHERE kind = @1 AND account = @2", kind.ToString(), account);

    public bool IsPassword(string email, string password) =>
        store.ReadText("SELECT secret FROM credentials WHERE kind = @1 AND key = @2",
            nameof(CredentialKind.Email), KeyOf(CredentialKind.Email, email)) is { } secret
        && Matches(password, secret);

    /// <summary>Gives the account a name, with five digits behind it that nobody of that name has.</summary>
    public void Rename(Account account, string name)
    {
        for (var attempt = 0; attempt < 100; attempt++)
        {
            var full = name + RandomNumberGenerator.GetInt32(1, 100_000).ToString("00000", CultureInfo.InvariantCulture);
            if (store.Write("INSERT OR IGNORE INTO names VALUES (@1, @2)", full, account.Id) == 0)
                continue;
            if (account.DisplayName is not null)
                store.Write("DELETE FROM names WHERE name = @1 AND account = @2", account.DisplayName, account.Id);
            account.DisplayName = full;
            return;
        }
        throw new RefusedException(ServiceError.NameTaken, "Too many players have this name already.");
    }

    public string? FindByName(string name) => store.ReadText("SELECT account FROM names WHERE name = @1", name);

    public static string NewId(int bytes) => Convert.ToHexString(RandomNumberGenerator.GetBytes(bytes));

    // Whoever reads the store learns no secret that opens an account.
    private static string KeyOf(CredentialKind kind, string credential) =>
        kind == CredentialKind.Email
            ? credential.Trim().ToUpperInvariant()
            : Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(credential)));

    private static string Hash(string password)
    {
        var salt = RandomNumberGenerator.GetBytes(16);
        return $"{PasswordRounds}.{Convert.ToBase64String(salt)}.{Convert.ToBase64String(Derive(password, salt, PasswordRounds))}";
    }

    private static bool Matches(string password, string secret)
    {
        var parts = secret.Split('.');
        return CryptographicOperations.FixedTimeEquals(
            Derive(password, Convert.FromBase64String(parts[1]), int.Parse(parts[0], CultureInfo.InvariantCulture)),
            Convert.FromBase64String(parts[2]));
    }

    private static byte[] Derive(string password, byte[] salt, int rounds) =>
        Rfc2898DeriveBytes.Pbkdf2(password, salt, rounds, HashAlgorithmName.SHA256, 32);
}
