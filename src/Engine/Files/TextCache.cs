namespace Thornmaw.Engine;

/// <summary>
/// Keeps what was computed from a file for as long as the file's text stays the same. It outlasts a reset of the engine,
/// so it is only for values that nobody changes, such as samples and drawings.
/// </summary>
internal sealed class TextCache<T>(Func<string, string, T> compute)
{
    private readonly Dictionary<string, (string Text, T Value)> _known = [];

    public T Get(string file)
    {
        var text = File.ReadAllText(file);
        if (!_known.TryGetValue(file, out var entry) || entry.Text != text)
            _known[file] = entry = (text, compute(file, text));
        return entry.Value;
    }
}
