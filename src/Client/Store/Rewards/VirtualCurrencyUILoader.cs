using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Draws a reward that is given as an id and an amount.</summary>
public interface IVirtualCurrencyUILoader : IuiLoader<string, int>
{
    /// <param name="ownedName">The name of the item in whose place this was paid, as the player owned it already.</param>
    void LoadToUI(string? id, int amount, string? ownedName);
}

/// <summary>Shows a reward in its own texts and icon, or, with a card template, as a card in a row.</summary>
public sealed class VirtualCurrencyUILoader : InjectedLoader, IVirtualCurrencyUILoader
{
    private const float SecondsBetweenCards = 0.4f;

    public Text? m_currencyName;
    public Text? m_description;
    public Image? m_icon;
    public RewardAnimation? rewardPrefab;

    /// <summary>The row of cards.</summary>
    public RectTransform? content;

    public Animator? splashAnim;
    public bool hideWhenNull;

    private readonly List<RewardAnimation> rewardsAnims = [];

    [Inject(ChestCameraContext.IconMapName)] public RewardIconDictionary ChestIconMap { get; set; } = null!;

    /// <summary>How many cards the row will hold after this reveal. Setting it moves the present ones to make room.</summary>
    public int QuantityRewards
    {
        get;
        set
        {
            field = value;
            for (var i = 0; i < rewardsAnims.Count; i++)
                rewardsAnims[i].PlaceInRow(i, value);
        }
    }

    /// <summary>How many cards have been dealt since the row was last cleared.</summary>
    public int currentReward => rewardsAnims.Count;

    /// <summary>Some card is still on its way to its place.</summary>
    public bool IsDealing => rewardsAnims.Exists(static card => card.IsMoving);

    public void LoadToUI(string? id, int amount) => LoadToUI(id, amount, ownedName: null);

    public void LoadToUI(string? id, int amount, string? ownedName)
    {
        WhenInjected(() => LoadUI_Internal(id ?? "", amount, ownedName), !string.IsNullOrEmpty(id) || !hideWhenNull);
        splashAnim?.SetTrigger("Splash");
    }

    /// <summary>Deals a card, shortly after those that are still moving.</summary>
    public void CreateItemAnim(ChestRewardItemData item)
    {
        var card = rewardPrefab!.Instantiate(content);
        // Drawn behind the earlier cards, which may still be turning.
        card.Transform.SiblingIndex = 0;
        card.InitAnimation(item, SecondsBetweenCards * rewardsAnims.Count(static other => other.IsMoving));
        card.PlaceInRow(currentReward, Math.Max(QuantityRewards, currentReward + 1));
        rewardsAnims.Add(card);
    }

    /// <summary>Frees the middle of the row until more cards are dealt.</summary>
    public void StepAside()
    {
        for (var i = 0; i < rewardsAnims.Count; i++)
            rewardsAnims[i].StepAside(i, rewardsAnims.Count);
    }

    /// <summary>Puts every card into its place at once, face up.</summary>
    public void FinishDealing() => rewardsAnims.ForEach(static card => card.Finish());

    public void ClearRewards()
    {
        foreach (var card in rewardsAnims.Where(static card => card.IsAlive()))
            card.SceneObject.Destroy();
        rewardsAnims.Clear();
        QuantityRewards = 0;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        ClearRewards();
    }

    private void LoadUI_Internal(string id, int amount, string? ownedName)
    {
        Log.Information($"item: {id} Amount: {amount}");
        var found = ChestIconMap.ContainsKey(id);
        var item = ChestIconMap.Describe(id, amount) with { ownedName = ownedName };
        if (rewardPrefab is not null)
        {
            CreateItemAnim(item);
            return;
        }
        m_icon?.Sprite = item.demoImage ?? item.RewardIcon;
        m_icon?.Enabled = m_icon.Sprite is not null;
        m_currencyName?.Value = !found ? "" : amount < 2 ? item.singularName ?? item.displayName ?? "" : $"{amount} {item.displayName}";
        m_description?.Value = ownedName is not null ? $"You own “{ownedName}” already, so you get its price." : item.description ?? "";
        SceneObject.SetActive(found || !hideWhenNull);
    }
}
