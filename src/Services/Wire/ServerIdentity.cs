using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;

namespace Thornmaw.Services;

/// <summary>
/// How guests recognise a server, whichever certificate it shows: by the first one that it made for itself. That one signs
/// the certificate in use, in a header of the answer that opens a line, so that a new certificate locks nobody out.
/// </summary>
public static class ServerIdentity
{
    public const string Header = "Thornmaw-Identity";

    /// <summary>Keeps a signature that was made for something else from counting here.</summary>
    private static ReadOnlySpan<byte> Purpose => "The Thornmaw server of this key shows the certificate "u8;

    public static string FingerprintOf(X509Certificate certificate) => certificate.GetCertHashString(HashAlgorithmName.SHA256);

    /// <summary>The header's value.</summary>
    public static string VouchFor(X509Certificate2 shown, X509Certificate2 identity)
    {
        using var key = identity.GetECDsaPrivateKey()!;
        return $"{Convert.ToBase64String(identity.RawData)} {Convert.ToBase64String(key.SignData(StatementOn(shown), HashAlgorithmName.SHA256))}";
    }

    /// <summary>The fingerprint of the identity that vouches for the certificate; null when none does.</summary>
    internal static string? Check(string? header, X509Certificate shown)
    {
        if (header?.Split(' ') is not [var identity, var signature])
            return null;
        try
        {
            using var certificate = X509CertificateLoader.LoadCertificate(Convert.FromBase64String(identity));
            using var key = certificate.GetECDsaPublicKey();
            var holds = key?.VerifyData(StatementOn(shown), Convert.FromBase64String(signature), HashAlgorithmName.SHA256) is true;
            return holds ? FingerprintOf(certificate) : null;
        }
        catch (Exception fault) when (fault is FormatException or CryptographicException)
        {
            return null;
        }
    }

    private static byte[] StatementOn(X509Certificate shown) => [.. Purpose, .. shown.GetCertHash(HashAlgorithmName.SHA256)];
}
