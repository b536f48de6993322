using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>One episode in the store's list.</summary>
public sealed class EpisodeView : Behaviour
{
    public Text EpisodeName = null!;
    public Text Description = null!;
    public Image Picture = null!;
    public List<Image> ChapterList = [];
    public Button PurchaseButton = null!;

    public void Show(CatalogItem item)
    {
        (EpisodeName.Value, Description.Value, Picture.Sprite) = (item.DisplayName, item.Description, item.LoadPicture());
        ChapterList[0].Color = new Color(0, 0, 1);
    }
}
