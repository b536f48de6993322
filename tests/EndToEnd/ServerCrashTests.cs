using System.Diagnostics;
using Thornmaw.Services;
using Xunit;

namespace Thornmaw.EndToEnd;

public sealed class ServerCrashTests : IDisposable
{
    private const int Kills = 8;

    private readonly DirectoryInfo _data = Directory.CreateTempSubdirectory("thornmaw-crash-");

    public void Dispose() => _data.Delete(recursive: true);

    /// <summary>The server is killed in the middle of its work, again and again: whatever it had answered is there afterwards.</summary>
    [Fact]
    public async Task NoAnsweredRequestIsLost()
    {
        var (answered, stored) = (0, 0);
        // Another program's settings in the folder that the host is in mean nothing to the server.
        File.WriteAllText(Path.Combine(_data.FullName, "appsettings.json"), "{ half");
        for (var kill = 0; kill <= Kills; kill++)
        {
            using var server = new ServerProcess(_data.FullName, isPlain: true);
            var client = new ServiceClient(ServerRoute.OverNetwork(new Uri($"ws://localhost:{server.Port}"), null));
            client.Accounts.SignIn(new() { Credential = "one player, killed often", CreateAccount = true }, _ => { }, error => Assert.Fail(error.Report));
            await Until(client, () => client.Accounts.IsSignedIn);

            UserDataResult? data = null;
            client.Accounts.Call<UserDataResult>("GetUserData", null, result => data = result, error => Assert.Fail(error.Report));
            await Until(client, () => data is not null);
            stored = data!.Data.TryGetValue("DevicesInfo", out var value) ? int.Parse(value.Value) : 0;
            Assert.True(stored >= answered, $"After kill {kill} the server holds {stored}, though it had answered {answered}.");

            answered = stored;
            var asked = answered;
            var life = Stopwatch.StartNew();
            // A slow machine gets longer to come under load.
            while (life.ElapsedMilliseconds < (answered > stored + 10 ? 60 + kill * 23 : 10_000))
            {
                for (; asked < answered + 20; asked++)
                {
                    var number = asked + 1;
                    client.Accounts.Call<object>("UpdateUserData",
                        new UpdateUserDataRequest { Data = new() { ["DevicesInfo"] = $"{number}" } }, _ => answered = number, _ => { });
                }
                client.Dispatch();
            }
            server.Dispose();
            // What it had said before it died still counts.
            await Task.Delay(50);
            client.Dispatch();
            client.Disconnect();
        }
        Assert.True(answered > Kills * 10, $"Only {answered} requests were answered: that is no load.");
    }

    [Fact]
    public async Task AHostIsToldOfAHeroWhoCouldNotLive()
    {
        var program = Path.Combine(_data.FullName, "program");
        ServerProcess.Install(program);
        var hero = Directory.GetFiles(program, "pyro.json", SearchOption.AllDirectories).Single();
        File.WriteAllText(hero, File.ReadAllText(hero).Replace("\"MaxHealth\": ", "\"MaxHealth\": -"));
        string[] arguments = ["--port", "0", "--data", _data.FullName];
        using var server = Process.Start(new ProcessStartInfo(Path.Combine(program, "Thornmaw.Server"), arguments) { RedirectStandardError = true })!;
        try
        {
            var fault = await server.StandardError.ReadLineAsync().WaitAsync(TimeSpan.FromSeconds(60));
            Assert.Contains("MaxHealth: it has to be above 0", fault);
        }
        finally
        {
            server.Kill();
            server.WaitForExit();
        }
    }

    private static async Task Until(ServiceClient client, Func<bool> condition)
    {
        var patience = Stopwatch.StartNew();
        while (!condition())
        {
            Assert.True(patience.Elapsed < TimeSpan.FromSeconds(30), "The server did not answer within 30 seconds.");
            client.Dispatch();
            await Task.Delay(1);
        }
    }
}
