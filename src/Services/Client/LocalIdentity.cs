namespace Thornmaw.Services;

/// <summary>How the sign-in window of an outside provider ended.</summary>
public enum IdentityOutcome
{
    SignedIn,
    Cancelled,
    Failed,
}

/// <summary>
/// Stands in for an outside sign-in (a social network, Google, Apple) on machines that have none: it always knows the same
/// person. Tests decide how its window ends.
/// </summary>
public sealed class LocalIdentity(CredentialKind kind, string folder)
{
    public CredentialKind Kind { get; } = kind;

    public IdentityOutcome NextOutcome { get; set; }

    /// <summary>What the provider calls that person.</summary>
    public string Name { get; set; } = "";

    /// <summary>Calls back with the outcome and, after signing in, with the token that the server takes.</summary>
    public void SignIn(Action<IdentityOutcome, string> ended) =>
        ended(NextOutcome, NextOutcome == IdentityOutcome.SignedIn
            ? SecretFile.ReadOrCreate(Path.Combine(folder, $"{Kind.ToString().ToLowerInvariant()}.identity"))
            : "");
}
