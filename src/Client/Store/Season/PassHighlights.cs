using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Shows in the store which skins the pass gives this season.</summary>
public sealed class PassHighlights : InjectedLoader
{
    public PassRewardTile Tile = null!;

    [Inject] public TitleData TitleData { get; set; } = null!;
    [Inject] public SkinUtils SkinUtils { get; set; } = null!;

    protected override void OnCreated()
    {
        base.OnCreated();
        WhenInjected(() =>
        {
            Listen(TitleData.BattleRewardsChanged, Refresh, Until.Destroyed);
            Refresh();
        }, isShown: false);
    }

    private void Refresh()
    {
        foreach (var tile in Transform.Children.ToArray())
            tile.SceneObject.Destroy();
        foreach (var reward in TitleData.BattlePassRewards.Where(reward => reward.Season == TitleData.SeasonId && reward.Type == SeasonTracks.Pass))
        {
            if (SkinUtils.GetSkinDataAssetBySkinId(reward.ItemID) is not null)
                Tile.Instantiate(Transform).SetData(reward);
        }
    }
}
