using Thornmaw.Engine;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>The picture of one reward of the season's pass.</summary>
public sealed class RewardItemView : View
{
    public Image Image = null!;

    /// <summary>Shows the words of an emote; hidden for everything else.</summary>
    public Text? emoteText;

    private BattlePassReward? _reward;

    [Inject(ChestCameraContext.IconMapName)] public RewardIconDictionary? ChestIconMap { get; set; }

    public void SetData(BattlePassReward reward)
    {
        _reward = reward;
        if (ChestIconMap is null)
            return;
        var isKnown = ChestIconMap.TryGetValue(reward.ItemID, out var item);
        emoteText?.Value = item.displayName ?? "";
        emoteText?.SceneObject.SetActive(item.itemClass == "Emote");
        if ((item.demoImage ?? item.RewardIcon) is { } picture)
            Image.Sprite = picture;
        else if (isKnown)
            Log.Warning($"The {reward.Type} reward of pass level {reward.PassLevel}, '{reward.ItemID}', has no picture.");
    }

    protected override void OnInjected()
    {
        if (_reward is not null)
            SetData(_reward);
    }
}
