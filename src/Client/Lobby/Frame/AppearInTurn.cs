using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Lets the children of its object pop in one after another: when it is shown, and whenever new ones arrive.</summary>
public sealed class AppearInTurn : Behaviour
{
    private const float AppearSeconds = 0.16f;
    private const float GapSeconds = 0.035f;
    private const float LongestWaitSeconds = 0.25f;
    private const float StartScale = 0.88f;

    private readonly List<(CanvasGroup Group, float Alpha, double Start)> _appearing = [];
    private HashSet<Transform> _shown = [];
    private HashSet<Transform> _shownBefore = [];

    protected override void OnLateFrame()
    {
        FindNewChildren();
        for (var i = _appearing.Count - 1; i >= 0; i--)
        {
            var (group, alpha, start) = _appearing[i];
            var part = Math.Clamp((float)(Clock.UnscaledNow - start) / AppearSeconds, 0, 1);
            Show(group, alpha, part * (2 - part));
            if (part >= 1)
                _appearing.RemoveAt(i);
        }
    }

    protected override void OnDisabled()
    {
        foreach (var (group, alpha, _) in _appearing)
            Show(group, alpha, 1);
        _appearing.Clear();
        _shown.Clear();
    }

    private void FindNewChildren()
    {
        (_shownBefore, _shown) = (_shown, _shownBefore);
        _shown.Clear();
        var wait = 0f;
        for (var i = 0; i < Transform.Children.Count; i++)
        {
            var child = Transform.Children[i];
            if (!child.SceneObject.ActiveSelf || !_shown.Add(child) || _shownBefore.Contains(child))
                continue;
            Begin(child.SceneObject.GetOrAddComponent<CanvasGroup>(), wait);
            wait = Math.Min(wait + GapSeconds, LongestWaitSeconds);
        }
    }

    private void Begin(CanvasGroup group, float waitSeconds)
    {
        if (!_appearing.Exists(entry => entry.Group == group))
            _appearing.Add((group, group.Alpha, Clock.UnscaledNow + waitSeconds));
    }

    private static void Show(CanvasGroup group, float alpha, float part)
    {
        if (group.IsAlive())
            (group.Alpha, group.Transform.LocalScale) = (alpha * part, new Vector3(float.Lerp(StartScale, 1, part)));
    }
}
