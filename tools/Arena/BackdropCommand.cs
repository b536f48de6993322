using SkiaSharp;
using Thornmaw.Engine;

namespace Thornmaw.Arena;

/// <summary>Makes the two pictures that lie behind all menus from a picture of the scene "Jungle".</summary>
internal static class BackdropCommand
{
    public const string Help = "SHOT.png: the backdrops of the menus, from `play --scene Jungle --size 2560x1080 --picture SHOT.png`";

    public static int Run(string[] args)
    {
        if (args is not [var file])
            throw new ArgumentException($"arena backdrop {Help}");
        using var shot = SKImage.FromEncodedData(file) ?? throw new InvalidDataException($"{file} is no picture that can be read.");
        Save(shot, "menus/shared/jungle-soft.jpg", height: 810, blurPixels: 3.2f);
        Save(shot, "menus/shared/jungle-blurred.jpg", height: 360, blurPixels: 7);
        return 0;
    }

    private static void Save(SKImage shot, string name, int height, float blurPixels)
    {
        var area = SKRect.Create(shot.Width * height / shot.Height, height);
        using var surface = SKSurface.Create(new SKImageInfo((int)area.Width, height));
        using var blur = SKImageFilter.CreateBlur(blurPixels, blurPixels, SKShaderTileMode.Clamp, null, area);
        using var paint = new SKPaint { ImageFilter = blur };
        surface.Canvas.DrawImage(shot, area, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear), paint);
        using var picture = surface.Snapshot();
        using var data = picture.Encode(SKEncodedImageFormat.Jpeg, 92);
        File.WriteAllBytes(Content.PathOf(name), data.ToArray());
        Console.WriteLine($"Saved {name}, {data.Size / 1024} kB");
    }
}
