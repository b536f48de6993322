using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>The season's panel at home: the level of the pass, and this week's open challenges.</summary>
public sealed class SeasonPassMenuWidgetView : WindowView
{
    public Text currentSeasonText = null!;
    public Text challengeWeekText = null!;
    public RewardSlice rewardSlice = new();
    public ChallengePageItem ChallengeSlicePrefab = null!;
    public PagedView ChallengePagedView = null!;
    public MainLobbyView MlView = null!;
    public SceneObject EmptyChallengesUIElementsContainer = null!;
    public Text EmptyText = null!;

    /// <summary>The invitation to buy the pass.</summary>
    public SceneObject ToggledSeasonPassButtonElement = null!;

    public Button SeasonPassButton = null!;

    /// <summary>Shown while the player has the gems for the pass.</summary>
    public SceneObject? AffordableDot;

    public EngineEvent OnShowWindowEvent { get; } = new();

    public void ToggleEmptyStateUIElements(bool showSetting, bool hasSeasonPass)
    {
        EmptyChallengesUIElementsContainer.SetActive(showSetting);
        ToggledSeasonPassButtonElement.SetActive(showSetting && !hasSeasonPass);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        OnShowWindowEvent.Invoke();
    }
}

/// <summary>The level of the pass and the stars towards the next.</summary>
[Storable]
public sealed class RewardSlice
{
    public Text rewardLevelText = null!;
    public Slider slider = null!;
    public Text progressText = null!;
}

/// <summary>One page of the panel's challenges.</summary>
public sealed class ChallengePageItem : Behaviour
{
    public ChallengeSlice[] challengeSlices = [];
    public Button Button = null!;
}

/// <summary>One challenge on such a page.</summary>
public sealed class ChallengeSlice : Behaviour
{
    public Text rewardText = null!;
    public Text descriptionText = null!;
    public Slider slider = null!;
    public Text progressText = null!;

    /// <summary>Hides without a challenge.</summary>
    public void Show(Challenge? challenge, int amount)
    {
        SceneObject.SetActive(challenge is not null);
        if (challenge is null)
            return;
        (descriptionText.Value, rewardText.Value) = (challenge.ChallengeDescription, $"{challenge.RewardAmount}");
        (slider.MaxValue, slider.Value, progressText.Value) = (challenge.KeyMax, amount, $"{amount}/{challenge.KeyMax}");
    }
}
