using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>For pictures that the server names, and that the game may not have.</summary>
internal static class ImageExtensions
{
    /// <summary>Switches the image off when there is no picture, as it would be a white square.</summary>
    public static void ShowPicture(this Image? image, Sprite? picture)
    {
        image?.Sprite = picture;
        image?.Enabled = picture is not null;
    }
}
