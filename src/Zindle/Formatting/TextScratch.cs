namespace ZindleTools.Collections;

/// <summary>Collects a text character by character and hands it over in an array that its caller keeps.</summary>
internal sealed class TextScratch
{
    private char[] _characters = new char[64];

    public int Length { get; private set; }

    public char Last => _characters[Length - 1];

    public void Clear() => Length = 0;

    public void Add(char character)
    {
        if (Length == _characters.Length)
            Array.Resize(ref _characters, Length * 2);
        _characters[Length++] = character;
    }

    public void Add(ReadOnlySpan<char> text)
    {
        foreach (var character in text)
            Add(character);
    }

    /// <summary>Takes fewer characters where the text ends first.</summary>
    public void AddRange(string text, int start, int count) =>
        Add(text.AsSpan(Math.Min(start, text.Length), Math.Clamp(text.Length - start, 0, count)));

    public void RemoveLast() => Length--;

    /// <summary>
    /// Fills the array and pads it with NUL. True when the text did not fit and the array is a new one.
    /// </summary>
    public bool WriteTo(ref char[]? array)
    {
        var isNew = array is null || array.Length < Length;
        if (isNew)
            array = new char[Length];
        _characters.AsSpan(0, Length).CopyTo(array);
        array.AsSpan(Length).Clear();
        return isNew;
    }
}
