using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Shows a reward that is given as an id and an amount: in its own texts and icon, or, with a card template, as a card in a row.</summary>
public sealed class VirtualCurrencyUILoader : InjectedLoader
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

    /// <summary>Some card is still on its way to its place.</summary>
    public bool IsDealing => rewardsAnims.Exists(static card => card.IsMoving);

    /// <param name="inPlaceOf">The owned item whose price this is.</param>
    public void LoadToUI(string? id, int amount, string? inPlaceOf = null)
    {
        WhenInjected(() => LoadUI_Internal(id, amount, inPlaceOf), !string.IsNullOrEmpty(id) || !hideWhenNull);
        splashAnim?.SetTrigger("Splash");
    }

    /// <summary>Adds a card for each item, one after another. The cards that lie in the row already make room.</summary>
    public void Deal(IReadOnlyList<ChestRewardItemData> items)
    {
        for (var i = 0; i < items.Count; i++)
        {
            var card = rewardPrefab!.Instantiate(content);
            // Behind the cards before it, which may still be turning.
            card.Transform.SiblingIndex = 0;
            rewardsAnims.Add(card);
            card.InitAnimation(Completed(items[i]), i * SecondsBetweenCards);
        }
        for (var i = 0; i < rewardsAnims.Count; i++)
            rewardsAnims[i].PlaceInRow(i, rewardsAnims.Count);
    }

    public void CreateItemAnim(string displayName, string rewardId, Sprite? icon, int amount = 0) =>
        Deal([new() { displayName = displayName, rewardID = rewardId, RewardIcon = icon, amount = amount }]);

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
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        ClearRewards();
    }

    private void LoadUI_Internal(string? id, int amount, string? inPlaceOf)
    {
        var found = ChestIconMap.TryGetValue(id ?? "", out _);
        var item = ChestIconMap.Describe(id ?? "", amount, inPlaceOf);
        if (found && rewardPrefab is not null)
        {
            Deal([item]);
            return;
        }
        m_icon?.Sprite = item.demoImage ?? item.RewardIcon;
        m_icon?.Enabled = m_icon.Sprite is not null;
        m_currencyName?.Value = !found ? "" : amount < 2 ? item.singularName ?? item.displayName ?? "" : $"{amount} {item.displayName}";
        m_description?.Value = item.ownedName is { } owned ? $"You own “{owned}” already, so you get its price." : item.description ?? "";
        SceneObject.SetActive(found || !hideWhenNull);
    }

    // Whoever made the item may have known no more than its id.
    private ChestRewardItemData Completed(ChestRewardItemData item) =>
        ChestIconMap.TryGetValue(item.rewardID ?? "", out var record) ? record with { amount = item.amount, ownedName = item.ownedName } : item;
}
