using System.Numerics;
using SkiaSharp;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>An image that can be mirrored and laid on its side, so that one picture serves several corners.</summary>
public sealed class SwapUV : Image
{
    public bool swapU;
    public bool swapV;

    /// <summary>Exchanges the picture's two directions.</summary>
    public bool swapUV;

    protected override void Draw(SKCanvas canvas, Vector2 size, Color color)
    {
        var (width, height) = (size.X, size.Y);
        // Along each side of the rectangle: where it begins, and in which direction the picture runs.
        var (startX, x) = swapU ? (width, -1) : (0, 1);
        var (startY, y) = swapV ? (height, -1) : (0, 1);
        canvas.Save();
        canvas.Concat(swapUV
            ? new SKMatrix(0, -x * width / height, startX + x * width, -y * height / width, 0, startY + y * height, 0, 0, 1)
            : new SKMatrix(x, 0, startX, 0, y, startY, 0, 0, 1));
        base.Draw(canvas, size, color);
        canvas.Restore();
    }
}
