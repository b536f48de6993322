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
        Assert.Equal(("[::1]:9000", null), Chosen());
        ServerChoice.Choose("house.example:7777", null);
        Assert.Equal(("house.example:7777", Fingerprint), Chosen());

        static (string Address, string? Fingerprint) Chosen() => ServerChoice.Open() is RemoteServer server ? (server.Address, server.Fingerprint) : default;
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
}
