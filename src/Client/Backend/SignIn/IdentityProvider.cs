using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>How a provider's sign-in window ended: with a token, cancelled, or with an error text.</summary>
/// <param name="Name">What the provider calls the player; it need not be a name that this game allows.</param>
public sealed record IdentityResult(string AccessToken = "", bool Cancelled = false, string Error = "", string Name = "");

/// <summary>An outside sign-in such as a social network. A desktop has none, so a local stand-in answers in its place.</summary>
public sealed class IdentityProvider(CredentialKind kind)
{
    /// <summary>Screens show the provider's button only while this is set: a stand-in links nothing that a player could use elsewhere.</summary>
    public bool IsOffered { get; set; }

    public LocalIdentity Identity { get; } = new(kind, Application.PersistentFolder);

    public bool IsInitialized { get; private set; }

    /// <summary>Empty while nobody is logged in.</summary>
    public string AccessToken { get; private set; } = "";

    public bool IsLoggedIn => AccessToken.Length > 0;

    public void Init(Action completed)
    {
        IsInitialized = true;
        completed();
    }

    /// <summary>Opens the provider's window. The answer comes in a later frame.</summary>
    public void LogIn(Action<IdentityResult> ended) => GameLoop.Post(() => Identity.SignIn((outcome, token) =>
    {
        AccessToken = token;
        var error = outcome == IdentityOutcome.Failed ? "The sign-in was refused." : "";
        ended(new IdentityResult(token, outcome == IdentityOutcome.Cancelled, error, Identity.Name));
    }));

    public void LogOut() => AccessToken = "";
}
