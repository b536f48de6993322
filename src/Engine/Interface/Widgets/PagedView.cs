using System.Collections;
using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Shows one page at a time. Pages are turned by swipes, keys, gamepads, buttons or, if wanted, automatically.</summary>
public sealed class PagedView : Selectable, IBeginDragHandler, IDragHandler, IEndDragHandler
{
    private const float TurnTime = 0.22f;

    private readonly List<(RectTransform Place, string Title)> _pages = [];
    private readonly List<Button> _dots = [];
    [Stored] private RectTransform? _content;
    private Routine? _turn;
    private float _dragStart;
    private float _rest;
    private int _page;

    /// <summary>Told the number of the page, from 0, whenever another one is shown.</summary>
    [Stored] public EngineEvent<int> OnPageChanged { get; } = new();

    /// <summary>Shows the page's title.</summary>
    [Stored] public Text? TitleText { get; set; }

    /// <summary>Shows "2/5".</summary>
    [Stored] public Text? NumberText { get; set; }

    /// <summary>Holds a button for each page; a row of dots below the pages unless another one is named.</summary>
    [Stored] public RectTransform? PageButtons { get; set; }

    /// <summary>Turns pages by itself.</summary>
    [Stored] public bool AutomaticPaging { get; set; }

    /// <summary>Seconds for one page when pages turn by themselves.</summary>
    [Stored] public float PageTime { get; set; } = 4;

    public int PageCount => _pages.Count;

    /// <summary>Number of the page, from 0.</summary>
    public int CurrentPage
    {
        get => _page;
        set => GoTo(value);
    }

    public string CurrentTitle => _page < _pages.Count ? _pages[_page].Title : "";

    /// <summary>Takes an object over as the last page and makes it as large as the view.</summary>
    public void AddPage(RectTransform page, string title = "")
    {
        page.SetParent(Content, keepWorldPlace: false);
        page.Fill();
        _pages.Add((page, title));
        RefreshPagination();
    }

    /// <summary>Destroys all pages.</summary>
    public void ClearPages()
    {
        foreach (var (place, _) in _pages)
            place.SceneObject.Destroy();
        _pages.Clear();
        _page = 0;
        RefreshPagination();
    }

    public void Next() => GoTo(_pages.Count == 0 ? 0 : (_page + 1) % _pages.Count);

    public void Previous() => GoTo(_pages.Count == 0 ? 0 : (_page + _pages.Count - 1) % _pages.Count);

    public void GoTo(int page)
    {
        page = Math.Clamp(page, 0, Math.Max(0, _pages.Count - 1));
        var changed = page != _page;
        _page = page;
        _rest = 0;
        _turn?.Stop();
        if (IsActiveAndEnabled)
            _turn = StartRoutine(Turn());
        ShowNumbers();
        if (changed)
            OnPageChanged.Invoke(page);
    }

    /// <summary>Puts the pages side by side again and gives each its button.</summary>
    public void RefreshPagination()
    {
        _pages.RemoveAll(static page => page.Place.IsDestroyed);
        for (var i = 0; i < _pages.Count; i++)
            _pages[i].Place.AnchoredPosition = new(i * RectTransform.Rect.Width, 0);
        _page = Math.Clamp(_page, 0, Math.Max(0, _pages.Count - 1));
        if (PageButtons.IsAlive())
            FillButtons();
        Content.AnchoredPosition = Resting;
        ShowNumbers();
    }

    public override void OnMove(AxisEventData data)
    {
        if (data.MoveDirection == MoveDirection.Left && _page > 0)
            Previous();
        else if (data.MoveDirection == MoveDirection.Right && _page < _pages.Count - 1)
            Next();
        else
            base.OnMove(data);
    }

    public void OnBeginDrag(PointerEventData data)
    {
        _turn?.Stop();
        _dragStart = Content.AnchoredPosition.X;
    }

    public void OnDrag(PointerEventData data)
    {
        var moved = (data.Position.X - data.PressPosition.X) / Scale;
        var at = _dragStart + moved;
        // Past the first and the last page there is nothing to see, so the hand pulls against a spring.
        var last = -(_pages.Count - 1) * RectTransform.Rect.Width;
        if (at > 0)
            at *= 0.3f;
        else if (at < last)
            at = last + (at - last) * 0.3f;
        Content.AnchoredPosition = new(at, 0);
    }

    public void OnEndDrag(PointerEventData data)
    {
        var moved = (data.Position.X - data.PressPosition.X) / Scale;
        var enough = MathF.Abs(moved) > RectTransform.Rect.Width * 0.15f;
        GoTo(_page - (enough ? MathF.Sign(moved) : 0));
    }

    protected override void OnCreated()
    {
        if (GetComponent<Graphic>() is null)
            SceneObject.AddComponent<Image>().Color = Color.Clear;
        SceneObject.GetOrAddComponent<RectClip>();
        if (!PageButtons.IsAlive())
        {
            var row = Parts.Add<HorizontalLayout>("Pages", Transform, Pin.FillBottom, new(0, 44), new(0, 8));
            (row.ChildAlign, row.Spacing) = (ChildAlign.Center, 14);
            PageButtons = row.RectTransform;
        }
        base.OnCreated();
        // A copied view has its original's pages in its content; in a new one, all that its author has put inside are pages.
        foreach (var button in PageButtons.Children.ToArray())
            button.SceneObject.Destroy();
        _dots.Clear();
        foreach (var child in (_content.IsAlive() ? Content : Transform).Children.ToArray())
            if (child is RectTransform page && page != PageButtons && !_pages.Exists(known => known.Place == page))
                AddPage(page, page.Name);
        if (PageButtons.Parent == Transform)
            PageButtons.SiblingIndex = Transform.Children.Count - 1;
    }

    // Pages may have been added or turned while the view was hidden.
    protected override void OnEnabled()
    {
        base.OnEnabled();
        RefreshPagination();
    }

    protected override void OnFrame()
    {
        if (!AutomaticPaging || _pages.Count < 2 || CurrentSelectionState == SelectionState.Pressed)
            return;
        _rest += Clock.UnscaledFrameTime;
        if (_rest >= PageTime)
            Next();
    }

    protected override void OnSizeChanged() => RefreshPagination();

    private float Scale => Math.Max(0.01f, RectTransform.WorldScale.X);

    private Vector2 Resting => new(-_page * RectTransform.Rect.Width, 0);

    private RectTransform Content
    {
        get
        {
            if (_content.IsAlive())
                return _content;
            _content = Parts.Add<RectTransform>("Content", Transform, Pin.Fill);
            _content.SiblingIndex = 0;
            return _content;
        }
    }

    private IEnumerator Turn()
    {
        var (from, passed) = (Content.AnchoredPosition, 0f);
        while (passed < TurnTime)
        {
            yield return null;
            passed += Clock.UnscaledFrameTime;
            var left = 1 - Math.Min(1, passed / TurnTime);
            Content.AnchoredPosition = Vector2.Lerp(Resting, from, left * left * left);
        }
    }

    private void FillButtons()
    {
        while (_dots.Count < _pages.Count)
        {
            var dot = Parts.Shape("Page", PageButtons!, "Dot", Pin.Center, new(18, 18)).SceneObject.AddComponent<Button>();
            var page = _dots.Count;
            dot.Navigation = NavigationMode.None;
            dot.OnClick.AddListener(() => GoTo(page));
            _dots.Add(dot);
        }
        for (var i = 0; i < _dots.Count; i++)
            _dots[i].SceneObject.SetActive(i < _pages.Count && _pages.Count > 1);
    }

    private void ShowNumbers()
    {
        for (var i = 0; i < _dots.Count; i++)
            if (_dots[i].TargetGraphic is Image dot)
                dot.Style = i == _page ? "DotOn" : "Dot";
        if (TitleText.IsAlive())
            TitleText.Value = CurrentTitle;
        if (NumberText.IsAlive())
            NumberText.Value = _pages.Count == 0 ? "" : $"{_page + 1}/{_pages.Count}";
    }
}
