using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>One reward with its picture and words: in the overlay's row, and on a match's report.</summary>
public sealed class ChestRewardElement : Behaviour, IuiLoader<ChestRewardItemData>
{
    public CanvasGroup? canvasGroup;
    public Image? contentImage;
    public Text? displayText;
    public Text? descriptionText;
    public ParticleSystem? particles;

    /// <summary>Shows the text also for a reward without a name, so that its amount is seen.</summary>
    public bool IgnoreName;

    public ChestRewardItemData RewardData { get; private set; }

    public RectTransform rectTransform => (RectTransform)Transform;

    public float Alpha
    {
        get => canvasGroup?.Alpha ?? 0;
        set => canvasGroup?.Alpha = value;
    }

    public void LoadToUI(ChestRewardItemData item)
    {
        RewardData = item;
        SceneObject.Name = "[Reward Element] " + item.displayName;
        contentImage?.Sprite = item.RewardIcon;
        contentImage?.Enabled = item.RewardIcon is not null;
        displayText?.Value = item.amount <= 0 ? item.PrintedName : $"{item.amount} {item.PrintedName}".TrimEnd();
        if (!IgnoreName)
            displayText?.Enabled = !string.IsNullOrEmpty(item.displayName);
        descriptionText?.Value = item.description ?? "";
        descriptionText?.Enabled = !string.IsNullOrEmpty(item.description);
    }

    public void SetParticlesActive(bool play)
    {
        if (particles is null)
            return;
        particles.EmissionEnabled = play;
        if (play)
            particles.Play();
        else
            particles.Stop();
    }

    /// <summary>Shows the sum of the reward and what the video has added to it.</summary>
    public void AddBonusWatchID(int amount) => displayText?.Value = $"{amount + RewardData.amount}";

    protected override void OnCreated()
    {
        canvasGroup ??= GetComponent<CanvasGroup>();
        particles ??= GetComponent<ParticleSystem>();
    }
}
