using System.Diagnostics;
using System.Text;

namespace Thornmaw.Engine;

/// <summary>
/// One request over the web. It goes on by itself in the background: a routine waits for it, or the caller looks at
/// <see cref="IsDone"/> whenever it likes.
/// </summary>
public sealed class WebRequest : Wait, IDisposable
{
    private const int LongestText = 64 << 20;
    private static HttpClient _client = new(new SocketsHttpHandler()) { Timeout = Timeout.InfiniteTimeSpan };
    private readonly HttpRequestMessage _message;
    private readonly (string Name, Hash128 Version)? _bundle;
    private readonly CancellationTokenSource _cancel = new();
    private HttpResponseMessage? _response;
    private byte[] _data = [];
    private AssetBundle? _loaded;
    private long _received;
    private volatile float _progress;
    private volatile bool _done;
    private volatile bool _disposed;
    private bool _sent;
    private long _begun;
    private volatile bool _timeoutComesFirst;

    private WebRequest(HttpMethod method, string address, (string, Hash128)? bundle = null)
    {
        _message = new(method, address);
        _bundle = bundle;
    }

    /// <summary>Carries out all requests. The game may answer some of them itself, and tests all.</summary>
    public static HttpMessageHandler Handler
    {
        set => _client = new(value, disposeHandler: false) { Timeout = Timeout.InfiniteTimeSpan };
    }

    /// <summary>Seconds after which the request fails; 0 waits for ever.</summary>
    public int TimeoutSeconds { get; set; }

    /// <summary>Seconds without a byte after which the request fails; 0 waits for ever.</summary>
    public int SilentSeconds { get; set; } = 10;

    public bool IsDone => _done;

    public override bool IsOver => _done;

    /// <summary>From 0 to 1; 1 only when the request has ended.</summary>
    public float Progress => _progress;

    public long DownloadedBytes => Interlocked.Read(ref _received);

    /// <summary>No usable answer came: no network, no such host, time-out, a faulty bundle.</summary>
    public bool IsNetworkError { get; private set; }

    /// <summary>The server answered with an HTTP error status.</summary>
    public bool IsHttpError { get; private set; }

    public int StatusCode => _done && _response is not null ? (int)_response.StatusCode : 0;

    /// <summary>Why the request failed; empty when it did not.</summary>
    public string Error { get; private set; } = "";

    public byte[] Data => _done ? _data : [];

    public string Text => Encoding.UTF8.GetString(Data);

    /// <summary>The downloaded bundle.</summary>
    public AssetBundle? Bundle =>
        _loaded ??= _done && Error == "" && _bundle is var (name, version) ? BundleCache.Open(name, version) : null;

    public static WebRequest Get(string address) => new(HttpMethod.Get, address);

    public static WebRequest Head(string address) => new(HttpMethod.Head, address);

    /// <summary>Gets a bundle from the cache. If this version isn't there, it is downloaded and stored first.</summary>
    public static WebRequest GetBundle(string address, Hash128 version) =>
        new(HttpMethod.Get, address, (BundleCache.NameOf(address), version));

    /// <summary>Starts the request and returns it, so that a routine can yield it.</summary>
    public WebRequest Send()
    {
        if (_sent)
            throw new InvalidOperationException($"The request to {_message.RequestUri} was sent before: make a new one.");
        _sent = true;
        _begun = Stopwatch.GetTimestamp();
        AwaitMore();
        // On a thread of its own: at the first start, the thread pool is busy with bodies and music for too long.
        _ = Task.Factory.StartNew(RunAsync, TaskCreationOptions.LongRunning);
        return this;
    }

    /// <summary>A header of the answer, or nothing.</summary>
    public string? GetHeader(string name)
    {
        if (_response is null)
            return null;
        return _response.Headers.TryGetValues(name, out var values) || _response.Content.Headers.TryGetValues(name, out values)
            ? string.Join(", ", values) : null;
    }

    /// <summary>Aborts a request that is still under way.</summary>
    public void Dispose()
    {
        _disposed = true;
        _cancel.Cancel();
    }

    private async Task RunAsync()
    {
        try
        {
            if (_bundle is not var (name, version))
            {
                _data = await DownloadAsync(LongestText);
            }
            else if (!BundleCache.IsCached(name, version))
            {
                var packed = await DownloadAsync(BundleCache.LargestDownload);
                if (Error == "")
                    BundleCache.Store(name, version, packed);
            }
        }
        catch (OperationCanceledException)
        {
            Fail(_disposed ? "The request was broken off"
                : _timeoutComesFirst ? $"{_message.RequestUri} did not answer within {TimeoutSeconds} seconds"
                : $"{_message.RequestUri} has sent nothing for {SilentSeconds} seconds");
        }
        catch (Exception exception)
        {
            Fail(exception.Message);
        }
        _progress = 1;
        _done = true;
    }

    /// <summary>Restarts the timer that aborts the request when it has been silent, or has taken, too long.</summary>
    private void AwaitMore()
    {
        var left = TimeoutSeconds > 0 ? Math.Max(0, TimeoutSeconds - Stopwatch.GetElapsedTime(_begun).TotalSeconds) : double.PositiveInfinity;
        var silence = SilentSeconds > 0 ? SilentSeconds : double.PositiveInfinity;
        // Notes which limit will be reached first. The clock can't tell afterwards, because timers run out a little early.
        (_timeoutComesFirst, left) = (left <= silence, Math.Min(left, silence));
        _cancel.CancelAfter(double.IsFinite(left) ? TimeSpan.FromSeconds(left) : Timeout.InfiniteTimeSpan);
    }

    private void Fail(string error) => (IsNetworkError, Error) = (true, error);

    private async Task<byte[]> DownloadAsync(int most)
    {
        _response = await _client.SendAsync(_message, HttpCompletionOption.ResponseHeadersRead, _cancel.Token);
        if (!_response.IsSuccessStatusCode)
            (IsHttpError, Error) = (true, $"{_message.RequestUri} answered {(int)_response.StatusCode} {_response.ReasonPhrase}");
        var length = _response.Content.Headers.ContentLength ?? 0;
        using var received = new MemoryStream();
        await using var stream = await _response.Content.ReadAsStreamAsync(_cancel.Token);
        var buffer = new byte[1 << 16];
        while (await stream.ReadAsync(buffer, _cancel.Token) is > 0 and var count)
        {
            AwaitMore();
            if (received.Length + count > most)
                throw new InvalidDataException($"{_message.RequestUri} sends more than {most >> 20} MB");
            received.Write(buffer, 0, count);
            Interlocked.Add(ref _received, count);
            if (length > 0)
                _progress = Math.Min(0.99f, (float)received.Length / length);
        }
        return received.ToArray();
    }
}
