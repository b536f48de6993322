using System.IO.Compression;
using System.Net;
using System.Net.Sockets;
using Xunit;

namespace Thornmaw.Engine.Tests;

public sealed class WebTests : EngineTest
{
    private readonly ContentFolder _content = new();
    private readonly string _cacheBefore = Content.CacheFolder;
    private readonly HttpListener _server = new();
    private readonly string _address;
    private readonly Dictionary<string, byte[]> _files = [];
    private int _requests;

    public WebTests()
    {
        Content.CacheFolder = Path.Combine(Content.Folder, "cache");
        _address = $"http://localhost:{FreePort()}/";
        _server.Prefixes.Add(_address);
        _server.Start();
        _ = ServeAsync();
    }

    public override void Dispose()
    {
        _server.Close();
        Content.CacheFolder = _cacheBefore;
        _content.Dispose();
        base.Dispose();
    }

    [Fact]
    public void ARequestEndsWithoutTheMainThread()
    {
        _files["manifest.json"] = "[1]"u8.ToArray();
        var get = Await(WebRequest.Get(_address + "manifest.json"));
        Assert.Equal(("[1]", 3L, 1f, 200, ""), (get.Text, get.DownloadedBytes, get.Progress, get.StatusCode, get.Error));
        var head = Await(WebRequest.Head(_address + "manifest.json"));
        Assert.Equal(("3", ""), (head.GetHeader("Content-Length"), head.Text));

        var missing = Await(WebRequest.Get(_address + "nothing"));
        Assert.Equal((true, false, 404), (missing.IsHttpError, missing.IsNetworkError, missing.StatusCode));
        Assert.Contains("404", missing.Error);

        var slow = WebRequest.Get(_address + "never");
        slow.TimeoutSeconds = 1;
        Assert.Equal((true, false), (Await(slow).IsNetworkError, slow.IsHttpError));
        Assert.Contains("within 1 seconds", slow.Error);
        Assert.True(Await(WebRequest.Get($"http://localhost:{FreePort()}/")).IsNetworkError);
    }

    [Fact]
    public void ABundleIsDownloadedOnceAndLoadsItsAssets()
    {
        _files["bundles/heroes"] = Zip(("Data/Rex.xml", "<TunedData Health=\"9\" />"), ("Ui/Card.xml", "<Template><Label Text=\"Rex\" /></Template>"));
        var (version, next) = (Hash128.Of("heroes_1"), Hash128.Of("heroes_2"));
        Assert.Equal("7d793037a0760186574b0282f2f435e7", Hash128.Of("world").ToString());
        Assert.False(BundleCache.IsCached("heroes", version));
        var bundle = Await(WebRequest.GetBundle(_address + "bundles/heroes", version)).Bundle!;
        Assert.True(BundleCache.IsCached("heroes", version));
        Assert.False(BundleCache.IsCached("heroes", next));

        Assert.Equal(["Data/Rex", "Ui/Card"], bundle.Paths);
        Assert.Equal(9, bundle.Load<TunedData>("Data/Rex")!.Health);
        Assert.Equal("Rex", bundle.Load<Label>("Ui/Card")!.Instantiate().Text);
        Assert.Null(bundle.Load<TunedData>("Ui/Card"));
        bundle.LoadAllAsync<TunedData>().Done(all => Trace.Add(all.Single().Name));
        Step();
        Assert.Equal(["Rex"], Trace);

        _server.Stop();
        Assert.NotNull(Await(WebRequest.GetBundle(_address + "bundles/heroes", version)).Bundle);
        Assert.Equal(1, _requests);
        Assert.True(BundleCache.Clear("heroes", version));
        Assert.False(BundleCache.IsCached("heroes", version));
    }

    [Theory]
    [InlineData("../../outside.xml", "leaves its folder")]
    [InlineData("/outside.xml", "leaves its folder")]
    [InlineData("..\\outside.xml", "leaves its folder")]
    [InlineData("Code.dll", "no data file")]
    [InlineData("run.sh", "no data file")]
    public void ABundleWithAnythingButDataIsRefused(string name, string reason)
    {
        _files["bad"] = Zip(("Good.xml", "<Template />"), (name, "x"));
        var request = Await(WebRequest.GetBundle(_address + "bad", default));
        Assert.Contains(reason, request.Error);
        Assert.Null(request.Bundle);
        Assert.False(BundleCache.IsCached("bad", default));
        Assert.Equal([Content.PathOf("controls.txt")], Directory.EnumerateFiles(Content.Folder, "*", SearchOption.AllDirectories));
    }

    private static WebRequest Await(WebRequest request)
    {
        request.Send();
        Assert.True(SpinWait.SpinUntil(() => request.IsDone, TimeSpan.FromSeconds(20)));
        return request;
    }

    private static byte[] Zip(params (string Name, string Text)[] files)
    {
        using var packed = new MemoryStream();
        using (var archive = new ZipArchive(packed, ZipArchiveMode.Create))
        {
            foreach (var (name, text) in files)
            {
                using var writer = new StreamWriter(archive.CreateEntry(name).Open());
                writer.Write(text);
            }
        }
        return packed.ToArray();
    }

    private static int FreePort()
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        return ((IPEndPoint)listener.LocalEndpoint).Port;
    }

    private async Task ServeAsync()
    {
        while (true)
        {
            HttpListenerContext context;
            try
            {
                context = await _server.GetContextAsync();
            }
            catch (Exception exception) when (exception is HttpListenerException or ObjectDisposedException)
            {
                return;
            }
            _requests++;
            var name = context.Request.Url!.AbsolutePath[1..];
            if (name == "never")
                continue;
            if (_files.TryGetValue(name, out var data))
            {
                context.Response.ContentLength64 = data.Length;
                if (context.Request.HttpMethod != "HEAD")
                    await context.Response.OutputStream.WriteAsync(data);
            }
            else
            {
                context.Response.StatusCode = 404;
            }
            context.Response.Close();
        }
    }
}
