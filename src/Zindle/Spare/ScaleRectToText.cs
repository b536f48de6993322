using System.Numerics;
using Thornmaw.Engine;
using ZindleTools.Utilities;

namespace Thornmaw;

/// <summary>Keeps a rectangle, such as the box behind a name, as large as the text on this object.</summary>
public sealed class ScaleRectToText : InterfaceBehaviour
{
    /// <summary>Added to the size of the text.</summary>
    public Vector2 rectSizeOffsets;
    public RectTransform? rectToResize;
    public Text? ourTextComponent;

    public void ResizeRect()
    {
        if (rectToResize.IsAlive() && ourTextComponent.IsAlive())
            rectToResize.SizeDelta = ourTextComponent.TextBounds.Size + rectSizeOffsets;
    }

    protected override void OnEnabled()
    {
        this.GetComponent(ref ourTextComponent);
        ResizeRect();
    }

    protected override void OnSizeChanged() => ResizeRect();
}
