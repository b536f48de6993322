using System.Runtime.CompilerServices;

namespace Thornmaw.Lockstep;

/// <summary>
/// The simulation's log. A message is only formatted when somebody listens, and not at all while the log is muted, as
/// it is in ticks that are simulated again.
/// </summary>
public static class SimulationLog
{
    // Per thread, because two matches may run side by side and only one of them repeats a tick.
    [ThreadStatic] private static bool _muted;
    [ThreadStatic] private static bool _keepsFaults;

    public static Action<string>? OnInfo { get; set; }
    public static Action<string>? OnWarning { get; set; }
    public static Action<string>? OnError { get; set; }
    public static Action<Exception>? OnException { get; set; }

    public static bool Muted { get => _muted; set => _muted = value; }

    /// <summary>Errors and exceptions get through even while the log is muted.</summary>
    public static bool KeepsFaults { get => _keepsFaults; set => _keepsFaults = value; }

    public static void Info(Text<ToInfo> text) => text.Send();
    public static void Info(string text) => ToInfo.Listener?.Invoke(text);
    public static void Warning(Text<ToWarning> text) => text.Send();
    public static void Warning(string text) => ToWarning.Listener?.Invoke(text);
    public static void Error(Text<ToError> text) => text.Send();
    public static void Error(string text) => ToError.Listener?.Invoke(text);

    public static void Exception(Exception exception)
    {
        if (!_muted || _keepsFaults)
            OnException?.Invoke(exception);
    }

    /// <summary>Where the messages of one severity go; null while they are muted.</summary>
    public interface IChannel
    {
        static abstract Action<string>? Listener { get; }
    }

    public readonly struct ToInfo : IChannel
    {
        public static Action<string>? Listener => _muted ? null : OnInfo;
    }

    public readonly struct ToWarning : IChannel
    {
        public static Action<string>? Listener => _muted ? null : OnWarning;
    }

    public readonly struct ToError : IChannel
    {
        public static Action<string>? Listener => _muted && !_keepsFaults ? null : OnError;
    }

    /// <summary>An interpolated text that formats nothing while the log is muted or nobody listens.</summary>
    [InterpolatedStringHandler]
    public ref struct Text<TChannel> where TChannel : IChannel
    {
        private readonly Action<string>? _listener;
        private DefaultInterpolatedStringHandler _builder;

        public Text(int literalLength, int holes, out bool wanted)
        {
            _listener = TChannel.Listener;
            wanted = _listener != null;
            _builder = wanted ? new(literalLength, holes) : default;
        }

        public void AppendLiteral(string text) => _builder.AppendLiteral(text);
        public void AppendFormatted<T>(T value) => _builder.AppendFormatted(value);

        internal void Send() => _listener?.Invoke(_builder.ToStringAndClear());
    }
}
