namespace Thornmaw.Client;

/// <summary>The ways to sign in. The numbers are stored in the preferences.</summary>
public enum Authtypes
{
    None = 0,

    /// <summary>With the secret that this installation made for itself.</summary>
    Silent = 1,

    UsernameAndPassword = 2,
    EmailAndPassword = 3,
    RegisterBackendAccount = 4,
    Steam = 5,
    Facebook = 6,
    Google = 7,
    AppleSignIn = 8,
}
