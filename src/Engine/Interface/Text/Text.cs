using System.Numerics;
using SkiaSharp;

namespace Thornmaw.Engine;

/// <summary>Lettering in a style of the theme. What players have written is shown as it is, unless markup is switched on.</summary>
public sealed class Text : Graphic, ILayoutElement
{
    private readonly TextLayout _layout = new();
    private readonly List<TextCharacter> _natural = [];
    private char[] _characters = [];
    private int _length;
    private string? _value = "";
    private string _font = "Body";
    private TextStyle? _style;
    private float _size;
    private bool _richText;
    private bool _wrap = true;
    private bool _trim;
    private TextAlign _align;
    private VerticalAlign _verticalAlign = VerticalAlign.Middle;
    private bool _autoSize;
    private float _minimumSize = 12;
    private float _lineSpacing = 1;
    private bool _useGradient;
    private TextGradient _gradient = new(Color.White);
    private float _outline = -1;
    private bool _readOld = true;
    private Vector2 _arrangedFor = new(-1);
    private Vector3[]? _vertices;
    private bool _verticesMoved;

    public Text() => RayTarget = false;

    /// <summary>Raised when a text has been laid out again.</summary>
    public static event Action<Text>? Changed;

    [Stored]
    public string Value
    {
        get => _value ??= new string(_characters, 0, _length);
        set
        {
            value ??= "";
            if (value.AsSpan().SequenceEqual(Characters))
                return;
            Take(value);
            _value = value;
        }
    }

    /// <summary>Name of a text style in the theme.</summary>
    [Stored]
    public string Font
    {
        get => _font;
        set
        {
            if (_font == value)
                return;
            (_font, _style) = (value, Theme.Current.Text(value));
            Reread();
        }
    }

    /// <summary>Height of the letters; 0 takes that of the style.</summary>
    [Stored]
    public float Size
    {
        get => _size > 0 ? _size : Style.Size;
        set => ChangeLayout(ref _size, value);
    }

    /// <summary>Understands markup such as &lt;color=Gold&gt; and &lt;icon=gold&gt;.</summary>
    [Stored]
    public bool RichText
    {
        get => _richText;
        set => ChangeLayout(ref _richText, value);
    }

    [Stored]
    public bool Wrap
    {
        get => _wrap;
        set => ChangeLayout(ref _wrap, value);
    }

    /// <summary>Ends a single line that is too long with three dots.</summary>
    [Stored]
    public bool Trim
    {
        get => _trim;
        set => ChangeLayout(ref _trim, value);
    }

    [Stored]
    public TextAlign Align
    {
        get => _align;
        set => ChangeLayout(ref _align, value);
    }

    [Stored]
    public VerticalAlign VerticalAlign
    {
        get => _verticalAlign;
        set => ChangeLayout(ref _verticalAlign, value);
    }

    /// <summary>Makes the letters smaller until they fit, down to <see cref="MinimumSize"/>.</summary>
    [Stored]
    public bool AutoSize
    {
        get => _autoSize;
        set => ChangeLayout(ref _autoSize, value);
    }

    [Stored]
    public float MinimumSize
    {
        get => _minimumSize;
        set => ChangeLayout(ref _minimumSize, value);
    }

    [Stored]
    public float LineSpacing
    {
        get => _lineSpacing;
        set => ChangeLayout(ref _lineSpacing, value);
    }

    /// <summary>Paints <see cref="Gradient"/> over the text in place of the style's colours.</summary>
    [Stored]
    public bool UseGradient
    {
        get => _useGradient;
        set => Change(ref _useGradient, value);
    }

    [Stored]
    public TextGradient Gradient
    {
        get => _gradient;
        set => Change(ref _gradient, value);
    }

    /// <summary>Width of the line around letters as a fraction of their size; −1 takes that of the style.</summary>
    [Stored]
    public float Outline
    {
        get => _outline;
        set => Change(ref _outline, value);
    }

    public override bool IsVisible => base.IsVisible && _length > 0;

    public int CharacterCount => Arranged.Characters.Count;

    public int LineCount => Arranged.LineCount;

    /// <summary>Whether there was too little room: the text ends in three dots, or a word is broken in the middle.</summary>
    public bool IsCut => Arranged.IsCut;

    /// <summary>The rectangle around the letters, in the object's own space. Lays the text out first if necessary.</summary>
    public Rect TextBounds
    {
        get
        {
            var (layout, rect) = (Arranged, RectTransform.Rect);
            return new(rect.Min.X + Left(rect.Width), rect.Max.Y - Top(rect.Height) - layout.Size.Y, layout.Size.X, layout.Size.Y);
        }
    }

    /// <summary>
    /// Four corners for each character in the object's own space: lower left, upper left, upper right, lower right.
    /// Move them, then call <see cref="PushVertices"/>; the next change of the text puts them back.
    /// </summary>
    public Span<Vector3> Vertices
    {
        get
        {
            var layout = Arranged;
            if (_vertices is null)
                ReadVertices(layout);
            return _vertices.AsSpan(0, layout.Characters.Count * 4);
        }
    }

    public static string Escape(string text) => Markup.Escape(text);

    /// <summary>Shows the characters up to the first NUL. Allocates no string, and does nothing if they are unchanged.</summary>
    public void SetCharArray(char[] text)
    {
        var end = Array.IndexOf(text, '\0');
        var span = text.AsSpan(0, end < 0 ? text.Length : end);
        if (!span.SequenceEqual(Characters))
            Take(span);
    }

    public void PushVertices()
    {
        _verticesMoved = true;
        Refresh();
    }

    /// <summary>Lays the text out at once, and puts moved vertices back.</summary>
    public void ForceUpdate()
    {
        Reread();
        _ = Arranged;
    }

    public float MinWidth => 0;

    /// <summary>Width in one line.</summary>
    public float PreferredWidth { get; private set; }

    public float FlexibleWidth => -1;

    /// <summary>The preferred height, since lines that do not fit would overlap what comes next.</summary>
    public float MinHeight => PreferredHeight;

    public float PreferredHeight { get; private set; }
    public float FlexibleHeight => -1;
    public int LayoutPriority => 0;

    public void CalculateLayoutInputHorizontal()
    {
        Markup.Read(Characters, Style, Size, _richText, _natural);
        // A little more than needed, or rounding would wrap the last word of a text that just fits.
        PreferredWidth = TextLayout.NaturalWidth(_natural, Style.Spacing) + 0.5f;
    }

    public void CalculateLayoutInputVertical() => PreferredHeight = Arranged.Size.Y;

    internal static void Reset() => Changed = null;

    /// <summary>Place of a character's left edge in the object's own space; the end of the text for a higher index.</summary>
    internal Vector2 CaretAt(int source)
    {
        var (layout, rect) = (Arranged, RectTransform.Rect);
        foreach (var character in layout.Characters)
            if (character.Source >= source)
                return new(rect.Min.X + character.X, rect.Center.Y);
        if (layout.Characters.Count == 0)
            return new(_align switch { TextAlign.Center => rect.Center.X, TextAlign.Right => rect.Max.X, _ => rect.Min.X }, rect.Center.Y);
        var last = layout.Characters[^1];
        return new(rect.Min.X + last.X + last.Advance, rect.Center.Y);
    }

    /// <summary>Index in the string of the gap that is nearest to a point of the object's own space.</summary>
    internal int SourceAt(float x)
    {
        var (layout, left) = (Arranged, RectTransform.Rect.Min.X);
        foreach (var character in layout.Characters)
            if (x < left + character.X + character.Advance / 2)
                return character.Source;
        return _length;
    }

    protected override void Draw(SKCanvas canvas, Vector2 size, Color color)
    {
        var layout = Arranged;
        var painter = new TextPainter(canvas, Style, color, _outline < 0 ? Style.Outline : _outline, _useGradient ? _gradient : null);
        var area = SKRect.Create(Left(size.X), 0, layout.Size.X, layout.Size.Y);
        canvas.Translate(0, Top(size.Y));
        painter.Draw(layout.Characters, area, PixelScale, _verticesMoved ? i => MovedBy(i, size) : null);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        LayoutRebuilder.Mark(RectTransform);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        LayoutRebuilder.Mark(RectTransform);
    }

    private ReadOnlySpan<char> Characters => _characters.AsSpan(0, _length);

    private TextStyle Style => _style ??= Theme.Current.Text(_font);

    private TextLayout Arranged
    {
        get
        {
            var size = RectTransform.Rect.Size;
            if (!_readOld && size == _arrangedFor)
                return _layout;
            Arrange(Size, size);
            if (_autoSize)
                Shrink(size);
            _arrangedFor = size;
            _readOld = false;
            _vertices = null;
            _verticesMoved = false;
            Changed?.Invoke(this);
            return _layout;
        }
    }

    private void Arrange(float letters, Vector2 size)
    {
        Markup.Read(Characters, Style, letters, _richText, _layout.Characters);
        _layout.Arrange(size.X, _wrap, _trim && !_autoSize, _align, Style.Spacing, _lineSpacing);
    }

    private void Shrink(Vector2 size)
    {
        var (small, large) = (Math.Min(_minimumSize, Size), Size);
        if (Fits())
            return;
        while (large - small > 0.5f)
        {
            var middle = (small + large) / 2;
            Arrange(middle, size);
            if (Fits())
                small = middle;
            else
                large = middle;
        }
        Arrange(small, size);

        bool Fits() => _layout.Size.X <= size.X + 0.5f && _layout.Size.Y <= size.Y + 0.5f;
    }

    private float Left(float width) => _align switch
    {
        TextAlign.Center => (width - _layout.Size.X) / 2,
        TextAlign.Right => width - _layout.Size.X,
        _ => 0,
    };

    private float Top(float height) => _verticalAlign switch
    {
        VerticalAlign.Top => 0,
        VerticalAlign.Bottom => height - _layout.Size.Y,
        _ => (height - _layout.Size.Y) / 2,
    };

    private void Take(ReadOnlySpan<char> text)
    {
        if (_characters.Length < text.Length)
            _characters = new char[Math.Max(16, text.Length * 2)];
        text.CopyTo(_characters);
        _length = text.Length;
        _value = null;
        Reread();
    }

    private void ChangeLayout<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        Reread();
    }

    private void Reread()
    {
        _readOld = true;
        Refresh();
        if (IsActiveAndEnabled)
            LayoutRebuilder.Mark(RectTransform);
    }

    private void ReadVertices(TextLayout layout)
    {
        var rect = RectTransform.Rect;
        var top = rect.Max.Y - Top(rect.Height);
        _vertices = new Vector3[layout.Characters.Count * 4];
        for (var i = 0; i < layout.Characters.Count; i++)
        {
            var character = layout.Characters[i];
            var (left, baseline) = (rect.Min.X + character.X, top - character.Baseline);
            var (low, high) = (baseline - character.Size * 0.2f, baseline + character.Size * 0.8f);
            _vertices[i * 4] = new(left, low, 0);
            _vertices[i * 4 + 1] = new(left, high, 0);
            _vertices[i * 4 + 2] = new(left + character.Advance, high, 0);
            _vertices[i * 4 + 3] = new(left + character.Advance, low, 0);
        }
    }

    // Moves a character's square to its changed corners, of which three suffice. y points down, from the first line's top.
    private SKMatrix MovedBy(int index, Vector2 size)
    {
        var (character, rect) = (_layout.Characters[index], RectTransform.Rect);
        var offset = new Vector2(rect.Min.X, rect.Max.Y - Top(size.Y));
        var (a, b, d) = (Down(0), Down(1), Down(3));
        var (height, width) = (character.Size, Math.Max(0.01f, character.Advance));
        var (right, up) = ((d - a) / width, (b - a) / height);
        var (x, y) = (character.X, character.Baseline + character.Size * 0.2f);
        return new SKMatrix(right.X, -up.X, a.X - right.X * x + up.X * y, right.Y, -up.Y, a.Y - right.Y * x + up.Y * y, 0, 0, 1);

        Vector2 Down(int corner)
        {
            var vertex = _vertices![index * 4 + corner];
            return new(vertex.X - offset.X, offset.Y - vertex.Y);
        }
    }
}
