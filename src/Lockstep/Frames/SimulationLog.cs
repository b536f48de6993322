using System.Runtime.CompilerServices;

namespace Thornmaw.Lockstep;

/// <summary>
/// What the simulation has to tell people. Texts are only put together when somebody listens, and not at all in ticks
/// that are simulated again.
/// </summary>
public static class SimulationLog
{
    // Per thread, because two matches may run side by side and only one of them repeats a tick.
    [ThreadStatic] private static bool _muted;

    public static Action<string>? OnInfo { get; set; }
    public static Action<string>? OnWarning { get; set; }
    public static Action<string>? OnError { get; set; }
    public static Action<Exception>? OnException { get; set; }

    public static bool Muted { get => _muted; set => _muted = value; }

    public static void Info(Text<InfoLevel> text) => text.Send();
    public static void Info(string text) => Send(OnInfo, text);
    public static void Warning(Text<WarningLevel> text) => text.Send();
    public static void Warning(string text) => Send(OnWarning, text);
    public static void Error(Text<ErrorLevel> text) => text.Send();
    public static void Error(string text) => Send(OnError, text);

    public static void Exception(Exception exception)
    {
        if (!_muted)
            OnException?.Invoke(exception);
    }

    private static void Send(Action<string>? listener, string text)
    {
        if (!_muted)
            listener?.Invoke(text);
    }

    /// <summary>An interpolated text that formats nothing while the log is muted or nobody listens to its level.</summary>
    [InterpolatedStringHandler]
    public ref struct Text<TLevel> where TLevel : ILevel
    {
        private readonly bool _wanted;
        private DefaultInterpolatedStringHandler _builder;

        public Text(int literalLength, int holes, out bool wanted)
        {
            _wanted = wanted = !_muted && TLevel.Listener != null;
            _builder = wanted ? new(literalLength, holes) : default;
        }

        public void AppendLiteral(string text) => _builder.AppendLiteral(text);
        public void AppendFormatted<T>(T value) => _builder.AppendFormatted(value);

        internal void Send()
        {
            if (_wanted)
                TLevel.Listener?.Invoke(_builder.ToStringAndClear());
        }
    }

    public interface ILevel
    {
        static abstract Action<string>? Listener { get; }
    }

    public readonly struct InfoLevel : ILevel
    {
        public static Action<string>? Listener => OnInfo;
    }

    public readonly struct WarningLevel : ILevel
    {
        public static Action<string>? Listener => OnWarning;
    }

    public readonly struct ErrorLevel : ILevel
    {
        public static Action<string>? Listener => OnError;
    }
}
