using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>A seat of the player's group on the pre-match screen: a figure on its ring, and a plate with the name.</summary>
public sealed class PlayerVisualizerSlot : Behaviour
{
    public LiveFigure Figure = null!;
    public Text NameTag = null!;
    public Text SkinName = null!;

    /// <summary>Stands in for the figure until the seat has a skin.</summary>
    public SceneObject WaitingCard = null!;

    public SceneObject ReadyMark = null!;
    public SceneObject ChoosingMark = null!;

    /// <param name="name">Null while the seat is free.</param>
    public void Show(string? name, SkinDataAsset? skin, bool isReady)
    {
        Figure.Show(skin);
        NameTag.Value = name ?? "waiting";
        SkinName.Value = skin?.CatalogItem.DisplayName ?? (name is null ? "Free seat" : "Choosing a hero");
        WaitingCard.SetActive(skin is null);
        ReadyMark.SetActive(isReady);
        ChoosingMark.SetActive(!isReady && name is not null);
    }
}
