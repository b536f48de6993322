using System.Globalization;

namespace Thornmaw.Engine;

/// <summary>A line of text with a caret and a selection, and what keys do to them. Accented letters and emoji count as one.</summary>
internal sealed class TextEditor
{
    public string Text { get; private set; } = "";

    public int Caret { get; private set; }

    /// <summary>The other end of the selection; equal to the caret when nothing is selected.</summary>
    public int Anchor { get; private set; }

    public int Start => Math.Min(Caret, Anchor);

    public int End => Math.Max(Caret, Anchor);

    public string Selected => Text[Start..End];

    /// <summary>Most text elements that fit; 0 for no limit.</summary>
    public int Limit { get; set; }

    /// <summary>Decides on each character that is put in.</summary>
    public Func<string, int, char, bool>? Accepts { get; set; }

    public void SetText(string text)
    {
        Text = text;
        MoveTo(text.Length);
    }

    public void MoveTo(int index, bool select = false)
    {
        Caret = Math.Clamp(index, 0, Text.Length);
        if (!select)
            Anchor = Caret;
    }

    public void SelectAll() => (Anchor, Caret) = (0, Text.Length);

    public void SelectWordAt(int index)
    {
        (Anchor, Caret) = (index, index);
        while (Anchor > 0 && !char.IsWhiteSpace(Text[Anchor - 1]))
            Anchor--;
        while (Caret < Text.Length && !char.IsWhiteSpace(Text[Caret]))
            Caret++;
    }

    /// <summary>One step to the left or right; without shift a selection collapses to its end first.</summary>
    public void Step(int direction, bool word, bool select)
    {
        if (!select && Start != End && !word)
            MoveTo(direction < 0 ? Start : End);
        else
            MoveTo(Next(Caret, direction, word), select);
    }

    public void Insert(string text)
    {
        Delete();
        foreach (var element in Elements(text))
        {
            if (Limit > 0 && new StringInfo(Text).LengthInTextElements >= Limit)
                return;
            if (element.Any(character => char.IsControl(character) || Accepts?.Invoke(Text, Caret, character) == false))
                continue;
            Text = Text.Insert(Caret, element);
            MoveTo(Caret + element.Length);
        }
    }

    /// <summary>Deletes the selection, or what lies beside the caret.</summary>
    public void Erase(int direction, bool word)
    {
        if (Start == End)
            Caret = Next(Caret, direction, word);
        Delete();
    }

    private void Delete()
    {
        var start = Start;
        Text = Text.Remove(start, End - start);
        MoveTo(start);
    }

    private int Next(int from, int direction, bool word)
    {
        if (!word)
        {
            if (direction > 0)
                return from >= Text.Length ? from : from + StringInfo.GetNextTextElementLength(Text, from);
            var last = 0;
            for (var i = 0; i < from; i += StringInfo.GetNextTextElementLength(Text, i))
                last = i;
            return last;
        }
        var at = from;
        if (direction > 0)
        {
            while (at < Text.Length && !char.IsWhiteSpace(Text[at]))
                at++;
            while (at < Text.Length && char.IsWhiteSpace(Text[at]))
                at++;
            return at;
        }
        while (at > 0 && char.IsWhiteSpace(Text[at - 1]))
            at--;
        while (at > 0 && !char.IsWhiteSpace(Text[at - 1]))
            at--;
        return at;
    }

    private static IEnumerable<string> Elements(string text)
    {
        var elements = StringInfo.GetTextElementEnumerator(text);
        while (elements.MoveNext())
            yield return elements.GetTextElement();
    }
}
