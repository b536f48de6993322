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
        EmoteText.Show(emoteText, ShopService.Shop.FindItem(reward.ItemID));
        var isKnown = ChestIconMap.TryGetValue(reward.ItemID, out var item);
        if ((item.demoImage ?? item.RewardIcon) is { } picture)
            Image.Sprite = picture;
        else if (isKnown)
            Log.Warning($"The {reward.Type} reward of pass level {reward.PassLevel}, '{reward.ItemID}', has no picture.");
    }
}
