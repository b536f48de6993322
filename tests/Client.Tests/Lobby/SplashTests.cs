using System.IO.Compression;
using System.Net;
using Corvane.AssetBundles;
using Thornmaw.Engine;
using Thornmaw.Lockstep.Tests.Session;
using Xunit;
using WebRequest = Thornmaw.Engine.WebRequest;

namespace Thornmaw.Client.Tests.Framework;

public sealed class SplashTests : RunningGame
{
    private readonly FakeHost _host = new();
    private readonly ManualTime _time = new();
    private SplashScreenManager _splash = null!;

    public SplashTests()
    {
        Clock.Real = _time;
        WebRequest.Handler = _host;
        AssetBundleManager.RemoteServerURL = "assets.test/game";
    }

    public override void Dispose()
    {
        WebRequest.Handler = new SocketsHttpHandler();
        AssetBundleManager.RemoteServerURL = BuiltInAssetHost.Address;
        base.Dispose();
        GC.SuppressFinalize(this);
    }

    [Fact]
    public void AloneTheGameReachesItsMenuWithinThreeSeconds()
    {
        WebRequest.Handler = new BuiltInAssetHost();
        AssetBundleManager.RemoteServerURL = BuiltInAssetHost.Address;
        Open();
        StepUntil(() => Objects.Find<LobbyScene>()?.whenLoaded.IsPending == false);
        Assert.InRange(Clock.RealSinceStart, 1, 3);
    }

    [Fact]
    public void AServerThatIsBackIsFoundAgain()
    {
        _host.IsDown = true;
        Open();
        StepUntil(() => _splash.BundleAlert!.ActiveSelf);
        Assert.Equal((_splash.textTitleConnect, _splash.textConnection), (_splash.TittleInfo!.Value, _splash.FileInfo!.Value));
        Assert.Equal((false, true, true, false), Buttons());
        _splash.BundleAlertTryAgain!.OnClick.Invoke();
        _splash.BundleAlertTryAgain.OnClick.Invoke();
        Assert.Equal((true, true, false, true), Buttons());
        StepUntil(() => _splash.BundleAlert!.ActiveSelf);
        Assert.Equal(2, _host.Requests.Count);

        _host.IsDown = false;
        _splash.BundleAlertTryAgain.Click();
        StepUntil(() => Objects.Find<LobbyScene>() is not null);
    }

    [Theory]
    [InlineData("no manifest")]
    [InlineData("gone")]
    public void AManifestThatCannotBeReadIsNoDeadEnd(string fault)
    {
        _host.Files["manifest.json"] = "oops";
        if (fault == "gone")
            _host.FailsAfter = 1;
        Open();
        StepUntil(() => _splash.BundleAlert!.ActiveSelf);
        Assert.True(_splash.BundleAlertTryAgain!.SceneObject.ActiveInHierarchy);
    }

    [Fact]
    public void WhatIsNewIsDownloadedOnceAndCanBeUsed()
    {
        Offer(("forest", 4), ("../evil", 1), ("river", 0));
        Open();
        StepUntil(() => _splash.FileInfo!.Value.Contains(" KB"));
        Assert.Equal((true, true, false, false), Buttons());

        _host.Files["river"] = "broken";
        _splash.BundleAlertContinue!.Click();
        _splash.OnBundlerAlertContinue();
        StepUntil(() => _splash.BundleAlertTryAgain!.SceneObject.ActiveInHierarchy);
        Assert.Single(AssetBundleService.Instance.bundles);
        Assert.Single(Errors);
        Errors.Clear();

        // What has arrived is not asked for again.
        Offer(("forest", 4), ("river", 0));
        _host.Requests.Clear();
        _splash.BundleAlertTryAgain!.Click();
        StepUntil(() => _splash.BundleAlertContinue!.SceneObject.ActiveInHierarchy && _splash.BundleAlert!.ActiveSelf);
        _splash.BundleAlertContinue.Click();
        StepUntil(() => Objects.Find<LobbyScene>() is not null);
        Assert.DoesNotContain("GET forest", _host.Requests);
        Assert.Equal("river", ResourceLoaderService.Load<BundleVersionCode>("river-data")!.version);
        var late = ResourceLoaderService.LoadAsync<BundleVersionCode>("nowhere");
        Step(2);
        Assert.Null(late.Value);
        Assert.NotNull(ResourceLoaderService.Load<BundleVersionCode>("BundleVersionCodeData"));
    }

    [Fact]
    public void ASizeThatComesLateNeitherLeavesAGapNorCoversAnotherMessage()
    {
        Offer(("forest", 4));
        _host.HoldSizes = new();
        Open();
        StepUntil(() => _splash.BundleAlert!.ActiveSelf);
        Assert.DoesNotContain("[Size]", _splash.FileInfo!.Value);

        _host.Bundles.Clear();
        _splash.BundleAlertContinue!.Click();
        StepUntil(() => _splash.BundleAlertTryAgain!.SceneObject.ActiveInHierarchy);
        _host.HoldSizes.SetResult();
        Step(20);
        Assert.Contains("answered 404", _splash.FileInfo.Value);
        Errors.Clear();
    }

    [Theory]
    [InlineData(0, 1, "0.0 bytes")]
    [InlineData(1_572_864, 1, "1.5 MB")]
    [InlineData(1_023_999, 1, "1.0 MB")]
    [InlineData(-2048, 3, "-2.0 KB")]
    [InlineData(long.MaxValue, 0, "8 EB")]
    public void SizesAreShort(long bytes, int places, string expected) => Assert.Equal(expected, ByteSize.SizeSuffix(bytes, places));

    private (bool Continue, bool Exit, bool TryAgain, bool Connecting) Buttons() => (
        _splash.BundleAlertContinue!.SceneObject.ActiveSelf, _splash.BundleAlertExit!.SceneObject.ActiveSelf,
        _splash.BundleAlertTryAgain!.SceneObject.ActiveSelf, _splash.Networking!.ActiveSelf);

    // Opens the screen without the jungle behind it, which takes long to generate.
    private void Open()
    {
        Scenes.Define("first", static () => Resources.Load<SceneObject>("boot/Splash")!.Instantiate());
        Scenes.Load("first");
        Step();
        _splash = Objects.Find<SplashScreenManager>()!;
    }

    private void Offer(params (string Name, int Version)[] bundles)
    {
        _host.Files["manifest.json"] = "[" + string.Join(",", bundles.Select(bundle =>
            $$"""{"BundlePlatform":"Android","BundleName":"{{bundle.Name}}","BundleVersion":{{bundle.Version}}}"""))
            + """,{"BundlePlatform":"Other","BundleName":"other","BundleVersion":1}]""";
        foreach (var (name, _) in bundles)
            _host.Bundles[name] = Bundle(name);
        _host.Files.Remove("river");
    }

    private static byte[] Bundle(string name)
    {
        using var packed = new MemoryStream();
        using (var archive = new ZipArchive(packed, ZipArchiveMode.Create))
        {
            using var writer = new StreamWriter(archive.CreateEntry($"{name}-data.xml").Open());
            writer.Write($"<BundleVersionCode version=\"{name}\" /><!--{new string('x', 2000)}-->");
        }
        return packed.ToArray();
    }

    /// <summary>The game's clock gets three seconds. Answers come from other threads, which a busy machine may hold up for longer.</summary>
    private void StepUntil(Func<bool> condition)
    {
        for (var i = 0; i < 30_000 && !condition(); i++)
        {
            Step(seconds: 0.02f);
            Thread.Sleep(1);
            if (i < 149)
                _time.Pass(TimeSpan.FromSeconds(0.02));
        }
        Assert.True(condition());
    }

    private sealed class FakeHost : HttpMessageHandler
    {
        public Dictionary<string, string> Files { get; } = new() { ["manifest.json"] = "[]" };

        public Dictionary<string, byte[]> Bundles { get; } = [];

        public List<string> Requests { get; } = [];

        public bool IsDown { get; set; }

        public int FailsAfter { get; set; } = int.MaxValue;

        /// <summary>While this is pending, nobody learns how large a file is.</summary>
        public TaskCompletionSource? HoldSizes { get; set; }

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            var name = request.RequestUri!.Segments[^1];
            lock (Requests)
            {
                Requests.Add($"{request.Method} {name}");
                if (IsDown || Requests.Count > FailsAfter)
                    throw new HttpRequestException("nobody there");
            }
            var content = Files.TryGetValue(name, out var text) ? new StringContent(text)
                : Bundles.TryGetValue(name, out var data) ? new ByteArrayContent(data) : (HttpContent?)null;
            var answer = new HttpResponseMessage(content is null ? HttpStatusCode.NotFound : HttpStatusCode.OK) { Content = content };
            // A server says how large a file is without sending it.
            if (request.Method == HttpMethod.Head && content is not null)
            {
                content.Headers.ContentLength = 1024 * 3;
                await (HoldSizes?.Task ?? Task.CompletedTask);
            }
            return answer;
        }
    }
}
