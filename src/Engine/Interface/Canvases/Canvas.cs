using System.Numerics;
using SkiaSharp;

namespace Thornmaw.Engine;

public enum CanvasMode
{
    /// <summary>Over everything else.</summary>
    Overlay,

    /// <summary>Belongs to the picture of a camera: below all overlays.</summary>
    Camera,
}

/// <summary>
/// Draws the graphics below it, children over parents and later siblings over earlier ones. A canvas that isn't inside another
/// one covers the screen and scales with it. What has not changed is replayed from a recording; give things that move all the
/// time a canvas of their own.
/// </summary>
public sealed class Canvas : InterfaceBehaviour
{
    // A recording costs memory, and one of something that moves would never be replayed.
    private const int FramesBeforeRecording = 4;

    private readonly List<CanvasEntry> _entries = [];
    private readonly List<CanvasLayer> _layers = [];
    private CanvasMode _mode;
    private int _order;
    private bool _ownOrder;
    private bool _entriesOld = true;
    private bool _drawingOld = true;
    private bool _moved;
    private int _rested;

    // By how many whole pixels everything in the recording has moved since, and whether the edge of the screen cuts it off.
    private SKPointI _shift;
    private bool _isCut;

    [Stored]
    public CanvasMode Mode
    {
        get => _mode;
        set
        {
            _mode = value;
            Canvases.Sort();
        }
    }

    /// <summary>Canvases of a higher order lie over those of a lower one.</summary>
    [Stored]
    public int Order
    {
        get => _order;
        set
        {
            _order = value;
            Canvases.Sort();
        }
    }

    /// <summary>Draws an inner canvas by its own <see cref="Order"/> instead of its place in the tree.</summary>
    [Stored]
    public bool OwnOrder
    {
        get => _ownOrder;
        set
        {
            _ownOrder = value;
            Canvases.Sort();
            Change(Transform.Parent);
        }
    }

    /// <summary>The size that screens are laid out for. The canvas is never smaller than that, only wider or higher.</summary>
    [Stored]
    public Vector2 ReferenceSize { get; set; } = new(1920, 1080);

    /// <summary>The canvas above this one.</summary>
    public Canvas? Outer => Around(Transform.Parent);

    public Canvas Root
    {
        get
        {
            var root = this;
            while (root.Outer is { } outer)
                root = outer;
            return root;
        }
    }

    /// <summary>Pixels of the screen for one unit of the canvas.</summary>
    public float ScaleFactor => Root.Transform.LocalScale.X;

    public Vector2 PixelSize => Devices.ScreenSize;

    /// <summary>The nearest canvas at or above a place in the tree.</summary>
    public static Canvas? Around(Transform? place)
    {
        for (var node = place; node is not null; node = node.Parent)
            if (node is RectTransform && node.SceneObject.GetComponent<Canvas>() is { } canvas)
                return canvas;
        return null;
    }

    /// <summary>Draws again in this frame, although nothing that the canvas knows of has changed.</summary>
    public void Redraw() => _drawingOld = true;

    /// <summary>Notes that something on the canvas has moved, or all of it.</summary>
    internal void Follow() => _moved = true;

    internal IReadOnlyList<CanvasEntry> Entries
    {
        get
        {
            if (_entriesOld)
                Collect();
            return _entries;
        }
    }

    /// <summary>Tells the nearest canvas that graphics were added, removed or reordered.</summary>
    internal static void Change(Transform? place)
    {
        if (Around(place) is { } canvas)
            canvas._entriesOld = canvas._drawingOld = true;
    }

    internal void Draw(SKCanvas target)
    {
        if (_entriesOld)
            Collect();
        if (_moved && !_drawingOld)
            _drawingOld = !HasMovedAsOne();
        _moved = false;
        if (_drawingOld)
        {
            Forget();
            (_drawingOld, _rested) = (false, 0);
        }
        if (_rested < FramesBeforeRecording)
        {
            _rested++;
            DrawAtOnce(target);
            return;
        }
        if (_layers.Count == 0)
            Record();
        foreach (var layer in _layers)
            layer.Draw(target, _shift);
    }

    /// <summary>Fits a root canvas to the screen.</summary>
    internal void Fit()
    {
        if (Outer is not null)
            return;
        var (rect, screen) = (RectTransform, Devices.ScreenSize);
        var scale = Math.Max(0.01f, Math.Min(screen.X / ReferenceSize.X, screen.Y / ReferenceSize.Y));
        var size = new Vector2(MathF.Round(screen.X / scale, 2), MathF.Round(screen.Y / scale, 2));
        if (rect.LocalScale.X == scale && rect.SizeDelta == size && rect.AnchoredPosition == screen / 2)
            return;
        rect.Pin = Pin.Center;
        rect.SizeDelta = size;
        rect.AnchoredPosition = screen / 2;
        rect.LocalScale = new(scale);
    }

    protected override void OnEnabled()
    {
        Canvases.Add(this);
        Fit();
        Change(Transform);
        Change(Transform.Parent);
    }

    protected override void OnDisabled()
    {
        Canvases.Remove(this);
        Change(Transform.Parent);
        Forget();
        _drawingOld = true;
    }

    protected override void OnParentChanged()
    {
        Canvases.Sort();
        Fit();
    }

    protected override void OnCanvasGroupChanged() => Redraw();

    private void Collect()
    {
        _entriesOld = false;
        _drawingOld = true;
        _entries.Clear();
        Collect(Transform, null, CanvasGroup.Around(Transform.Parent));
    }

    private void Collect(Transform node, RectClip? clip, CanvasGroup? group)
    {
        if (!node.SceneObject.ActiveInHierarchy)
            return;
        var components = node.SceneObject.Components;
        RectClip? ownClip = null;
        for (var i = 0; i < components.Count; i++)
        {
            switch (components[i])
            {
                case Canvas canvas when canvas != this:
                    if (canvas is { IsActiveAndEnabled: true, OwnOrder: false })
                        _entries.Add(new(null, canvas, clip, group));
                    return;
                case CanvasGroup { IsActiveAndEnabled: true } ownGroup:
                    group = ownGroup;
                    break;
                case RectClip { IsActiveAndEnabled: true } found:
                    ownClip = found;
                    break;
            }
        }

        // Only after the loop, which returns at an object with a canvas of its own: that one draws it and hears of its changes.
        if (node is RectTransform rect)
            rect.DrawnBy = this;
        for (var i = 0; i < components.Count; i++)
            if (components[i] is Graphic { IsActiveAndEnabled: true } graphic)
                _entries.Add(new(graphic, null, clip, group));
        for (var i = 0; i < node.Children.Count; i++)
            Collect(node.Children[i], ownClip ?? clip, group);
    }

    private void DrawAtOnce(SKCanvas target)
    {
        var saved = target.Save();
        RectClip? clip = null;
        foreach (var entry in _entries)
        {
            if (entry.Nested is null && !IsSeen(entry))
                continue;
            ChangeClip(target, saved, ref clip, entry.Clip);
            if (entry.Nested is not null)
                entry.Nested.Draw(target);
            else
                entry.Graphic!.DrawOn(target, AlphaOf(entry));
        }
        target.RestoreToCount(saved);
    }

    // Whether everything has moved by the same whole pixels, so that the recording only needs to be shifted. Otherwise a health
    // bar above a walking hero would be redrawn in every frame.
    private bool HasMovedAsOne()
    {
        SKPointI? shift = null;
        foreach (var entry in _entries)
        {
            // Graphics outside their clip count too, because they may still be in the recording.
            if (entry.Nested is not null || !IsPainted(entry))
                continue;
            if (_isCut || entry.Clip is not null || entry.Graphic!.WayMoved is not { } way || way != (shift ?? way))
                return false;
            shift = way;
        }
        _shift = shift ?? default;
        return true;
    }

    private void Record()
    {
        _shift = default;
        var screen = SKRectI.Create((int)Devices.ScreenSize.X, (int)Devices.ScreenSize.Y);
        SKPictureRecorder? recorder = null;
        SKCanvas? recording = null;
        RectClip? clip = null;
        var covered = new List<SKRectI>();
        foreach (var entry in _entries)
        {
            if (entry.Nested is not null)
            {
                Finish();
                _layers.Add(new(null, [], entry.Nested, entry.Clip));
                continue;
            }
            if (!IsSeen(entry))
                continue;
            if (recording is null)
            {
                recorder = new SKPictureRecorder();
                recording = recorder.BeginRecording(screen);
                recording.Save();
                (clip, covered) = (null, []);
            }
            ChangeClip(recording, 1, ref clip, entry.Clip);
            entry.Graphic!.DrawOn(recording, AlphaOf(entry));
            var drawn = entry.Graphic.DrawnPixels;
            covered.Add(SKRectI.Intersect(drawn, screen));
            _isCut |= covered[^1] != drawn;
        }
        Finish();

        void Finish()
        {
            if (recorder is null)
                return;
            _layers.Add(new(recorder.EndRecording(), covered, null, null));
            recorder.Dispose();
            (recorder, recording) = (null, null);
        }
    }

    private static float AlphaOf(in CanvasEntry entry) => entry.Group?.CombinedAlpha ?? 1;

    private static bool IsSeen(in CanvasEntry entry) => IsPainted(entry) && entry.Clip?.Hides(entry.Graphic!.RectTransform) != true;

    private static bool IsPainted(in CanvasEntry entry) => AlphaOf(entry) > 0 && entry.Graphic!.IsVisible;

    private static void ChangeClip(SKCanvas canvas, int unclipped, ref RectClip? present, RectClip? next)
    {
        if (present == next)
            return;
        canvas.RestoreToCount(unclipped);
        canvas.Save();
        (present = next)?.Apply(canvas);
    }

    private void Forget()
    {
        foreach (var layer in _layers)
            layer.Dispose();
        _layers.Clear();
        _isCut = false;
    }
}
