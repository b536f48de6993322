using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Lays its object over a control of another screen, and shows its face for as long as that control can be used.</summary>
public sealed class TutorialPointer : InterfaceBehaviour
{
    /// <summary>The control's path from the root of this object's tree. The control may be created later than this.</summary>
    public string targetPath = "";

    public SceneObject face = null!;

    /// <summary>Canvas pixels that it reaches over the control's edges.</summary>
    public float margin;

    /// <summary>Used instead of the path when set.</summary>
    public RectTransform? Target { get; set; }

    protected override void OnLateFrame()
    {
        Target = Target.OrNothing() ?? Transform.FindInTree<RectTransform>(targetPath);
        var isUsable = Target is { SceneObject.ActiveInHierarchy: true } && CanvasGroup.AllowsInteraction(Target);
        face.SetActive(isUsable);
        if (!isUsable || Canvas is not { } canvas)
            return;
        var (place, reach) = (Target!.ScreenRect, new Vector2(margin * canvas.ScaleFactor));
        // On whole pixels: a bright line would show between two shades that share one.
        var (min, max) = (Vector2.Round(place.Min - reach), Vector2.Round(place.Max + reach));
        (RectTransform.AnchorMin, RectTransform.AnchorMax) = (Vector2.Zero, Vector2.Zero);
        (RectTransform.AnchoredPosition, RectTransform.SizeDelta) = ((min + max) / 2 / canvas.ScaleFactor, (max - min) / canvas.ScaleFactor);
    }
}
