using System.Globalization;
using Thornmaw.Engine;

namespace Thornmaw;

/// <summary>The log as client code calls it; a context is the object that a message is about.</summary>
public static class Logger
{
    /// <summary>Where others find the telemetry service. Logging does not use it.</summary>
    public static object? Telemetry { get; set; }

    public static void Debug(string message, EngineObject? context = null) => Log.Information(message, context);

    public static void Info(string message, EngineObject? context = null) => Log.Information(message, context);

    public static void Warning(string message, EngineObject? context = null) => Log.Warning(message, context);

    public static void Error(string message, EngineObject? context = null) => Log.Error(message, context);

    public static void Exception(Exception exception, EngineObject? context = null) => Log.Exception(exception, context);

    public static void DebugFormat(string format, params object?[] arguments) => Debug(Format(format, arguments));

    public static void DebugFormat(EngineObject? context, string format, params object?[] arguments) =>
        Debug(Format(format, arguments), context);

    public static void InfoFormat(string format, params object?[] arguments) => Info(Format(format, arguments));

    public static void InfoFormat(EngineObject? context, string format, params object?[] arguments) =>
        Info(Format(format, arguments), context);

    public static void WarningFormat(string format, params object?[] arguments) => Warning(Format(format, arguments));

    public static void WarningFormat(EngineObject? context, string format, params object?[] arguments) =>
        Warning(Format(format, arguments), context);

    public static void Error(string format, params object?[] arguments) => Error(Format(format, arguments));

    public static void Error(EngineObject? context, string format, params object?[] arguments) =>
        Error(Format(format, arguments), context);

    private static string Format(string format, object?[] arguments) =>
        string.Format(CultureInfo.InvariantCulture, format, arguments);
}
