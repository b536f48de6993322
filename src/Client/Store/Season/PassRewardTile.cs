using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>One reward of the pass: its picture, and below it its amount or its name.</summary>
public sealed class PassRewardTile : InjectedLoader
{
    public RewardItemView Picture = null!;
    public Text Caption = null!;
    public Text? Level;
    public RarityLight? Rarity;

    [Inject(ChestCameraContext.IconMapName)] public RewardIconDictionary ChestIconMap { get; set; } = null!;

    public void SetData(BattlePassReward reward)
    {
        Picture.SetData(reward);
        Level?.Value = $"Level {reward.PassLevel}";
        WhenInjected(() => Describe(ChestIconMap.Describe(reward.ItemID, reward.Quantity)), isShown: true);
    }

    private void Describe(ChestRewardItemData item)
    {
        Caption.Value = item.PrintedAmount > 0 ? $"{item.amount:N0} {item.displayName}" : item.displayName ?? "";
        Rarity?.Show(item.rarity);
    }
}
