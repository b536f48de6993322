namespace Thornmaw.Services;

/// <summary>What a player signs in with.</summary>
public enum CredentialKind
{
    /// <summary>A secret that the installation made for itself.</summary>
    Device,
    Custom,
    Social,
    Google,
    Apple,
    Email,
}

/// <summary>Asks for an account, by a credential; an unknown one makes a new account when <see cref="CreateAccount"/> is set.</summary>
public sealed class SignInRequest
{
    public string TitleId { get; set; } = "";
    public CredentialKind Kind { get; set; }

    /// <summary>The installation's secret, the custom id, the provider's token, or the e-mail address.</summary>
    public string Credential { get; set; } = "";

    /// <summary>Older forms of the credential, under which the server may still know the account.</summary>
    public List<string> FormerCredentials { get; set; } = [];

    public string? Password { get; set; }
    public bool CreateAccount { get; set; }
    public InfoRequestParameters? InfoRequestParameters { get; set; }
}

public sealed class SignInResult
{
    public string BackendId { get; set; } = "";
    public EntityKey Entity { get; set; } = new();
    public string SessionTicket { get; set; } = "";
    public bool NewlyCreated { get; set; }
    public InfoResultPayload? InfoResultPayload { get; set; }
}

public sealed class EntityKey
{
    public string Id { get; set; } = "";
    public string Type { get; set; } = "title_player_account";
}

/// <summary>Adds a way to sign in to the account at hand, or takes one away.</summary>
public sealed class LinkRequest
{
    public CredentialKind Kind { get; set; }
    public string Credential { get; set; } = "";

    /// <summary>Takes the credential away from another account that has it.</summary>
    public bool ForceLink { get; set; }
}

public sealed class AddCredentialsRequest
{
    public string Username { get; set; } = "";
    public string Email { get; set; } = "";
    public string Password { get; set; } = "";
}
