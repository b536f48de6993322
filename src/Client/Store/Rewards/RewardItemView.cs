using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>The picture of one reward of the season's pass.</summary>
public sealed class RewardItemView : InjectedLoader
{
    public Image Image = null!;
    public Text? emoteText;

    [Inject] public ShopService ShopService { get; set; } = null!;
    [Inject(ChestCameraContext.IconMapName)] public RewardIconDictionary ChestIconMap { get; set; } = null!;

    public void SetData(BattlePassReward reward) => WhenInjected(() => Show(reward), true);

    private void Show(BattlePassReward reward)
    {
        var good = ShopService.Shop.FindItem(reward.ItemID);
        EmoteText.Show(emoteText, good);
        ChestIconMap.TryGetValue(reward.ItemID, out var item);
        if ((item.demoImage ?? item.RewardIcon) is { } picture)
            Image.Sprite = picture;
        else if (good is not null)
            Log.Warning($"UNABLE TO FIND SPRITE AT PATH \"{good.ItemImageUrl}\" FOR {reward.Type} REWARD AT PASSLEVEL {reward.PassLevel}! "
                + "Using Default X sprite instead...");
    }
}
