using Thornmaw.Engine;

namespace Thornmaw.Client.DevScenes;

/// <summary>Shows the last lines of the log in the text on its object, information included, for scenes that say everything there.</summary>
public sealed class LogText : Behaviour
{
    private const int MostLines = 14;

    private readonly Queue<string> _lines = [];
    private LogLevel _levelBefore;

    protected override void OnEnabled()
    {
        (_levelBefore, Log.MinimumLevel) = (Log.MinimumLevel, LogLevel.Information);
        Log.Written += Append;
    }

    protected override void OnDisabled()
    {
        Log.Written -= Append;
        Log.MinimumLevel = _levelBefore;
    }

    private void Append(LogLevel level, string text, object? context)
    {
        _lines.Enqueue(text);
        if (_lines.Count > MostLines)
            _lines.Dequeue();
        GetComponent<Text>()!.Value = string.Join('\n', _lines);
    }
}
