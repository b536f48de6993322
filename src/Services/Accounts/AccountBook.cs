using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Thornmaw.Services;

/// <summary>Finds and keeps accounts, the credentials and session tickets that open them, and the names that they bear.</summary>
internal sealed class AccountBook(Store store, TimeProvider time)
{
    private const int SessionsPerAccount = 8;
    private static readonly TimeSpan SessionLasts = TimeSpan.FromDays(30);

    public Account Get(string id) => Find(id) ?? throw new RefusedException(ServiceError.AccountNotFound, "There is no such player.");

    public Account? Find(string id) =>
        store.ReadText("SELECT document FROM accounts WHERE id = @1", id) is { } document ? Json.Read<Account>(document) : null;

    public bool Exists(string id) => store.ReadText("SELECT id FROM accounts WHERE id = @1", id) is not null;

    public void Save(Account account)
    {
        store.Write("INSERT OR REPLACE INTO accounts VALUES (@1, @2)", account.Id, Json.Write(account));
        store.Write("INSERT OR REPLACE INTO profiles VALUES (@1, @2)", account.Id, Json.Write(Profiles.Of(account)));
    }

    /// <summary>What others see of a player, stored apart so that a list of friends needn't load whole accounts.</summary>
    public PlayerProfile? FindProfile(string id) =>
        store.ReadText("SELECT document FROM profiles WHERE id = @1", id) is { } document ? Json.Read<PlayerProfile>(document)
        : Find(id) is { } account ? Profiles.Of(account) : null;

    public Account Change(string id, Action<Account> change)
    {
        var account = Get(id);
        change(account);
        Save(account);
        return account;
    }

    /// <summary>A new account has a name from the start, so that friends can find it.</summary>
    public Account Create()
    {
        var account = new Account { Id = NewId(8), EntityId = NewId(8), Created = time.GetUtcNow().UtcDateTime };
        // On a very large server, nearly all of the five-digit numbers behind "Guest" may be taken.
        if (!TryRename(account, NameRules.GivenName))
            Rename(account, $"{NameRules.GivenName} {NewId(2)}");
        Save(account);
        return account;
    }

    public string? FindByCredential(CredentialKind kind, string credential) =>
        store.ReadText("SELECT account FROM credentials WHERE kind = @1 AND key = @2", kind.ToString(), KeyOf(kind, credential));

    public List<CredentialKind> CredentialsOf(string account) =>
        [.. store.ReadRows("SELECT kind FROM credentials WHERE account = @1 ORDER BY kind", account).Select(row => Enum.Parse<CredentialKind>(row[0]!))];

    public void Link(string account, CredentialKind kind, string credential, string? passwordHash = null) =>
        store.Write("INSERT OR REPLACE INTO credentials VALUES (@1, @2, @3, @4)", kind.ToString(), KeyOf(kind, credential), account, passwordHash);

    public void Unlink(string account, CredentialKind kind) =>
        store.Write("DELETE FROM credentials WHERE kind = @1 AND account = @2", kind.ToString(), account);

    public string? PasswordHashOf(string email) =>
        store.ReadText("SELECT secret FROM credentials WHERE kind = @1 AND key = @2", nameof(CredentialKind.Email), KeyOf(CredentialKind.Email, email));

    /// <summary>Returns a ticket that resumes the session after a lost connection, even if the server has restarted.</summary>
    public string OpenSession(string account)
    {
        var ticket = NewId(32);
        store.Write("INSERT INTO sessions (key, account, time) VALUES (@1, @2, @3)", Digest(ticket), account, time.GetUtcNow().ToUnixTimeSeconds());
        store.Write("DELETE FROM sessions WHERE number IN (SELECT number FROM sessions WHERE account = @1 ORDER BY number DESC LIMIT -1 OFFSET @2)",
            account, SessionsPerAccount);
        return ticket;
    }

    public void CloseSessions(string account, string except) =>
        store.Write("DELETE FROM sessions WHERE account = @1 AND key <> @2", account, Digest(except));

    public string? FindBySession(string ticket) =>
        store.ReadText("SELECT account FROM sessions WHERE key = @1 AND time > @2", Digest(ticket), (time.GetUtcNow() - SessionLasts).ToUnixTimeSeconds());

    /// <summary>Gives the account a name, followed by five random digits that nobody else of that name has.</summary>
    public void Rename(Account account, string name)
    {
        if (!TryRename(account, name))
            throw new RefusedException(ServiceError.NameTaken, "Too many players have this name already.");
    }

    /// <summary>The name as others see it: without its digits, unless it is still the default, which many have.</summary>
    public string PublicNameOf(string account) =>
        FindProfile(account)?.DisplayName is not { } name ? ""
        : name[..^NameRules.SuffixLength] is var nickname && nickname == NameRules.GivenName ? name : nickname;

    /// <summary>Screens show the digits apart from the name, so whoever copies one may type a space between them.</summary>
    public string? FindByName(string name)
    {
        name = name.Trim();
        if (name.Length > NameRules.SuffixLength)
            name = name[..^NameRules.SuffixLength].TrimEnd() + name[^NameRules.SuffixLength..];
        return store.ReadText("SELECT account FROM names WHERE name = @1", name);
    }

    public static string NewId(int bytes) => Convert.ToHexString(RandomNumberGenerator.GetBytes(bytes));

    /// <summary>The form in which a credential is stored. Secrets are hashed, so a stolen store opens no account.</summary>
    public static string KeyOf(CredentialKind kind, string credential) =>
        kind == CredentialKind.Email ? credential.Trim().ToUpperInvariant() : Digest(credential);

    private static string Digest(string secret) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(secret)));

    private bool TryRename(Account account, string name)
    {
        for (var attempt = 0; attempt < 100; attempt++)
        {
            var full = name + RandomNumberGenerator.GetInt32(1, 100_000).ToString("00000", CultureInfo.InvariantCulture);
            if (store.Write("INSERT OR IGNORE INTO names VALUES (@1, @2)", full, account.Id) == 0)
                continue;
            if (account.DisplayName is not null)
                store.Write("DELETE FROM names WHERE name = @1 AND account = @2", account.DisplayName, account.Id);
            account.DisplayName = full;
            return true;
        }
        return false;
    }
}
