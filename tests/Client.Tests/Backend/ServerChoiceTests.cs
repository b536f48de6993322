using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests.Backend;

public sealed class ServerChoiceTests : OnlineGame
{
    private static readonly string Fingerprint = new('A', 64);

    public ServerChoiceTests() => ServerChoice.Override = null;

    [Fact]
    public void AServerAndItsCertificateAreRemembered()
    {
        ServerChoice.Choose("House.example", Fingerprint.ToLowerInvariant());
        ServerChoice.Choose(null, null);
        Assert.Equal("house.example:7777", Assert.IsType<RemoteServer>(ServerChoice.Open()).Address);
        ServerChoice.Choose("local", null);
        Assert.IsType<BuiltInServer>(ServerChoice.Open());
        ServerChoice.Choose("[::1]:9000", null);
        Assert.Equal("[::1]:9000", ServerChoice.Open().Identity);
        ServerChoice.Choose("house.example:7777", null);
        Assert.Equal(Fingerprint, ServerChoice.Open().Identity);
    }

    [Theory]
    [InlineData("house.example:port", null)]
    [InlineData("house.example/path", null)]
    [InlineData("", null)]
    [InlineData("house.example", "AB12")]
    [InlineData(null, "AB12")]
    public void AMistakeIsRefusedAndChangesNothing(string? address, string? fingerprint)
    {
        Assert.Throws<ArgumentException>(() => ServerChoice.Choose(address, fingerprint));
        Assert.False(Preferences.Has("Server"));
    }

    [Fact]
    public void EachServerGetsASecretOfItsOwn()
    {
        Assert.NotEqual(SecretFor("127.0.0.1:1", Fingerprint), SecretFor("127.0.0.1:1", new('B', 64)));
        Assert.Equal(SecretFor("127.0.0.1:1", Fingerprint), SecretFor("127.0.0.1:2", Fingerprint));

        static string SecretFor(string address, string fingerprint)
        {
            using var connection = new ServerConnection(new RemoteServer(address, fingerprint));
            return connection.DeviceSecret;
        }
    }
}
