using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>One level of the pass: the free reward above, the pass's reward below, and the progress bar between them.</summary>
public sealed class PassLevelRewardView : Behaviour
{
    public PassRewardTile RewardItemView = null!;
    public Text LevelNumber = null!;
    public Color defaultLevelColor = Color.White;
    public Color currentLevelColor = Color.White;
    public CanvasGroup rewardGroup = null!;

    /// <summary>The gold behind the number of a level that is reached.</summary>
    public SceneObject ReachedMark = null!;

    /// <summary>The ring around the player's own level.</summary>
    public SceneObject CurrentMark = null!;

    /// <summary>This level's part of the progress bar, with the level's number in its middle.</summary>
    public Image Way = null!;

    public PassBlock Standard = null!;
    public PassBlock Battle = null!;

    public void ShowLevel(int level, PlayerAccountData account)
    {
        var isReached = account.PassLevel >= level;
        (LevelNumber.Value, LevelNumber.Color) = ($"{level:D2}", isReached ? currentLevelColor : defaultLevelColor);
        ReachedMark.SetActive(isReached);
        CurrentMark.SetActive(account.PassLevel == level);
        rewardGroup.Interactable = isReached;
        var position = account.PassLevel + (float)account.StarCount / PassReward.StarsPerLevel;
        Way.FillAmount = Math.Clamp(position - level + 0.5f, 0, 1);
        Standard.Show(isOpen: true, isReached);
        Battle.Show(account.HasBattlePass, isReached);
    }

    public void HideStandardBlock() => Standard.SceneObject.SetActive(false);

    public void HideBattleBlock() => Battle.SceneObject.SetActive(false);

    /// <param name="isGranted">The server has granted it and the rewards screen is yet to show it.</param>
    public void AddReward(BattlePassReward reward, bool isGranted)
    {
        var block = reward.Type switch { SeasonTracks.Free => Standard, SeasonTracks.Pass => Battle, _ => null };
        if (block is null)
            return;
        RewardItemView.Instantiate(block.RewardRoot).SetData(reward);
        block.CheckMark.SetActive(isGranted);
    }
}

/// <summary>The place of one track's reward in a level.</summary>
public sealed class PassBlock : Behaviour
{
    private const float CollectedAlpha = 0.55f;

    public Transform RewardRoot = null!;
    public CanvasGroup Group = null!;
    public SceneObject CheckMark = null!;
    public SceneObject Lock = null!;
    public SceneObject Collected = null!;

    /// <param name="isOpen">The player has this track.</param>
    public void Show(bool isOpen, bool isReached)
    {
        (Group.Interactable, Group.Alpha) = (isOpen, isOpen && isReached ? CollectedAlpha : 1);
        Lock.SetActive(!isOpen);
        Collected.SetActive(isOpen && isReached);
    }
}
