namespace Thornmaw.Engine;

public enum LogLevel
{
    Information,
    Warning,
    Error,
    Exception,
}

/// <summary>All messages of the program go through here. Tests listen to <see cref="Written"/>.</summary>
public static class Log
{
    /// <summary>Messages below this level are dropped.</summary>
    public static LogLevel MinimumLevel { get; set; } = LogLevel.Information;

    /// <summary>Level, text and the object concerned, if any.</summary>
    public static event Action<LogLevel, string, object?>? Written;

    /// <summary>An exception was caught, and the program continues without what has failed.</summary>
    public static event Action<Exception>? Caught;

    public static void Information(string text, object? context = null) => Write(LogLevel.Information, text, context);

    public static void Warning(string text, object? context = null) => Write(LogLevel.Warning, text, context);

    public static void Error(string text, object? context = null) => Write(LogLevel.Error, text, context);

    public static void Exception(Exception exception, object? context = null)
    {
        // A content fault is for the file's author, who needs no stack trace.
        var text = exception is ContentException ? exception.Message : exception.ToString();
        Write(LogLevel.Exception, context is null ? text : $"{context}: {text}", context);
        Caught?.Invoke(exception);
    }

    /// <summary>Runs something that must not stop its caller: what it throws is logged.</summary>
    public static void Guard(Action action, object? context = null)
    {
        try
        {
            action();
        }
        catch (Exception exception)
        {
            Exception(exception, context);
        }
    }

    /// <summary>Writes to the console, which may be gone: its terminal was closed, or the disk with the log is full.</summary>
    public static void Print(TextWriter console, string line)
    {
        try
        {
            console.WriteLine(line);
        }
        catch (IOException)
        {
            // The game goes on without the line.
        }
    }

    private static void Write(LogLevel level, string text, object? context)
    {
        if (level < MinimumLevel)
            return;
        Print(level >= LogLevel.Error ? Console.Error : Console.Out, level == LogLevel.Information ? text : $"{level}: {text}");
        Written?.Invoke(level, text, context);
    }
}
