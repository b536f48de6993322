using System.Numerics;
using Xunit;

namespace Thornmaw.Engine.Tests.Interface;

public sealed class TextTests : IDisposable
{
    private readonly Screen _screen = new();
    private readonly Text _text;

    public TextTests()
    {
        _text = _screen.Add<Text>(0, 0, 400, 100);
        _text.Wrap = false;
    }

    public void Dispose() => _screen.Dispose();

    [Theory]
    [InlineData("<color=orange>12</color> <size=-15>left</size>", 7)]
    [InlineData("<b>bold <i>both</b></i> a < b <3 <unknown>", 28)]
    [InlineData("<icon=gold>5<br><#FF0000>6", 4)]
    [InlineData("</color>", 0)]
    public void MarkupCountsOnlyWhereItIsSwitchedOn(string markup, int shown)
    {
        _text.Value = markup;
        Assert.Equal(markup.Length, _text.CharacterCount);
        _text.RichText = true;
        Assert.Equal(shown, _text.CharacterCount);
        _text.Value = $"<b>{Text.Escape(markup)}</b>";
        Assert.Equal(markup.Length, _text.CharacterCount);
    }

    [Fact]
    public void NumbersComeAsCharactersUpToNul()
    {
        char[] number = ['4', '2', '\0', '9'];
        _text.SetCharArray(number);
        Assert.Equal("42", _text.Value);
        var width = _text.TextBounds.Width;
        number[2] = '0';
        number[3] = '\0';
        _text.SetCharArray(number);
        Assert.Equal(("420", width * 1.5f), (_text.Value, _text.TextBounds.Width));

        for (var i = 0; i < 3; i++)
            _screen.Step();
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 100; i++)
            _text.SetCharArray(number);
        _screen.Step();
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }

    [Fact]
    public void LongTextsShrinkOrEndInDots()
    {
        _text.Value = "A title that is far too long for its place on the screen";
        Assert.True(_text.TextBounds.Width > 500);
        _text.Trim = true;
        Assert.InRange(_text.TextBounds.Width, 350, 400);
        Assert.InRange(_text.CharacterCount, 20, 35);
        _text.Trim = false;
        (_text.AutoSize, _text.MinimumSize) = (true, 8);
        Assert.InRange(_text.TextBounds.Width, 380, 401);
        Assert.Equal(_text.Value.Length, _text.CharacterCount);
    }

    [Fact]
    public void MovedCharactersStayMovedUntilTheTextChanges()
    {
        _text.Value = "ab";
        (_text.Align, _text.Font, _text.Size) = (TextAlign.Left, "Strong", 80);
        var (x, y) = (_text.TextBounds.Center.X, _text.TextBounds.Center.Y);
        Assert.Contains(true, Lit(x));

        var vertices = _text.Vertices;
        for (var i = 0; i < vertices.Length; i++)
            vertices[i] += new Vector3(200, 0, 0);
        _text.PushVertices();
        Assert.DoesNotContain(true, Lit(x));
        Assert.Contains(true, Lit(x + 200));
        _text.ForceUpdate();
        Assert.Contains(true, Lit(x));

        bool[] Lit(float middle) => [.. Enumerable.Range(-20, 40).Select(step => _screen.PixelAt(middle + step, y).Red > 128)];
    }

    [Fact]
    public void TypingKnowsWordsSelectionsAndLettersOfSeveralParts()
    {
        new SceneObject("events").AddComponent<EventSystem>();
        var input = _screen.Add<TextInput>(0, 300, 400, 60);
        var told = new List<string>();
        input.OnValueChanged.AddListener(told.Add);
        input.BeginEdit();
        Type("née 👍🏽 fin");
        Press(Key.Left, Key.LeftControl);
        Press(Key.Backspace);
        Press(Key.Backspace);
        Assert.Equal("née fin", input.Value);
        Press(Key.Home, Key.LeftShift);
        Press(Key.X, Key.LeftControl);
        Assert.Equal(("fin", "née "), (input.Value, Devices.Clipboard));
        Press(Key.End);
        Press(Key.V, Key.LeftControl);
        Assert.Equal("finnée ", input.Value);
        Assert.Equal(input.Value, told[^1]);
        Devices.PressKey(Key.Q);
        _screen.Step();
        Assert.False(Devices.ButtonDown("Ability1"));
        Press(Key.Escape);
        Assert.Equal(("", false), (input.Value, input.IsEditing));

        (input.Content, input.CharacterLimit) = (InputContent.Decimal, 4);
        input.BeginEdit();
        Type("-1.2.5x7");
        Assert.Equal("-1.2", input.Value);
    }

    [Fact]
    public void LettersOfSeveralPartsAreFilteredToo()
    {
        new SceneObject("events").AddComponent<EventSystem>();
        var input = _screen.Add<TextInput>(0, 300, 400, 60);
        input.BeginEdit();
        Devices.Clipboard = "one\r\ntwo 👍🏽";
        Press(Key.V, Key.LeftControl);
        Assert.Equal("onetwo 👍🏽", input.Value);

        input.Content = InputContent.WholeNumber;
        Press(Key.A, Key.LeftControl);
        Type("1👍🏽2");
        Assert.Equal("12", input.Value);
    }

    [Fact]
    public void ReturnEndsTheWritingWhateverKeyThePlayerConfirmsWith()
    {
        new SceneObject("events").AddComponent<EventSystem>();
        var input = _screen.Add<TextInput>(0, 300, 400, 60);
        var sent = new List<string>();
        input.OnSubmitted.AddListener(sent.Add);
        Devices.Actions.Find("Submit")!.Remap(Key.Return, Key.Space);
        input.BeginEdit();
        Type("Ann");
        Press(Key.Space);
        Assert.True(input.IsEditing);
        Press(Key.Return);
        Assert.Equal((false, "Ann"), (input.IsEditing, Assert.Single(sent)));
    }

    private void Type(string text)
    {
        Devices.Type(text);
        _screen.Step();
    }

    private void Press(Key key, Key modifier = Key.None)
    {
        Devices.PressKey(modifier);
        Devices.PressKey(key);
        _screen.Step();
        Devices.ReleaseKey(key);
        Devices.ReleaseKey(modifier);
        _screen.Step();
    }
}
