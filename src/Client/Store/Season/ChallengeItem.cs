using Thornmaw.Engine;
using Thornmaw.Services;
using ZindleTools.Collections;

namespace Thornmaw.Client;

/// <summary>One challenge in a list: what to do, how far it is done, and what it pays.</summary>
public sealed class ChallengeItem : Behaviour
{
    public Text Description = null!;
    public Text ProgressText = null!;
    public Text RewardAmount = null!;
    public Slider ProgressBar = null!;
    public Image RewardComplete = null!;
    public Image RewardUngranted = null!;
    public Image Icon = null!;

    /// <summary>A picture for each deed that challenges count.</summary>
    public DeedSprites DeedIcons = new();

    public void SetData(Challenge data, ChallengeProgress? progress)
    {
        var amount = progress?.Amount ?? 0;
        (Description.Value, RewardAmount.Value, ProgressText.Value) = (data.ChallengeDescription, $"{data.RewardAmount}", $"{amount}/{data.KeyMax}");
        (ProgressBar.MaxValue, ProgressBar.Value) = (data.KeyMax, amount);
        RewardComplete.SceneObject.SetActive(data.IsComplete(progress) && progress!.Granted);
        RewardUngranted.SceneObject.SetActive(data.IsComplete(progress) && !progress!.Granted);
        Icon.OverrideSprite = DeedIcons.TryGetValue(data.Key.Split(':')[0], out var icon) ? icon : null;
    }
}

/// <summary>Pictures by the name of a deed.</summary>
[Storable]
public sealed class DeedSprites : SerializableDictionary<string, Sprite>;
