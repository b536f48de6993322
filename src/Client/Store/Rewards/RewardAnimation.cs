using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The colour of the cards of one reward.</summary>
[Storable]
public struct ColorReward
{
    public string id;
    public Color color;
}

/// <summary>A reward's card: it rises out of the chest face down, turns, and slides to its place in the row.</summary>
public sealed class RewardAnimation : Behaviour
{
    private const float RiseSeconds = 0.5f;

    /// <summary>How fast a card in the row makes room for new ones, as a share of the remaining distance per second.</summary>
    private const float ShiftRate = 7;

    public Animator animator = null!;
    public Text titleText = null!;
    public Text kindText = null!;
    public Image icon = null!;

    /// <summary>The parts of the card that take the reward's colour.</summary>
    public Graphic[] lights = [];

    public AudioSource sound = null!;
    public AudioClip turnSound = null!;

    /// <summary>The gap between two cards.</summary>
    public float offset = 50;

    /// <summary>Seconds of the slide.</summary>
    public float timeLerp = 1;

    public Curve curve = Curve.EaseInOut(0, 0, 1, 1);

    /// <summary>Currencies have colours of their own; an item has that of its rarity.</summary>
    public List<ColorReward> colorRewards = [];

    private float _seconds;
    private float _slotX;
    private Phase _phase;

    private enum Phase { InChest, Rising, Sliding, Lying }

    public bool IsMoving => _phase != Phase.Lying;

    private RectTransform Rect => (RectTransform)Transform;

    public void InitAnimation(ChestRewardItemData item, float delaySeconds)
    {
        var name = (item.displayName is null ? item.rewardID ?? "" : item.PrintedName).ToUpperInvariant();
        titleText.Value = item.PrintedAmount > 0 ? $"{item.PrintedAmount} {name}" : name;
        kindText.Value = item.ownedName is { } owned ? $"Already owned:\n“{owned}”" : item.itemClass ?? "";
        icon.Sprite = item.demoImage ?? item.RewardIcon;
        icon.Enabled = icon.Sprite is not null;
        var own = colorRewards.FindIndex(entry => entry.id == item.rewardID);
        foreach (var light in lights)
            light.Color = own >= 0 ? colorRewards[own].color : RarityLight.ColorOf(item.rarity);
        _seconds = -delaySeconds;
    }

    /// <summary>Rows are centred. One that is too long scrolls to the left, so that the newest cards are seen.</summary>
    public void PlaceInRow(int index, int count)
    {
        var step = Rect.Rect.Width + offset;
        var excess = MathF.Max(0, step * count - ((RectTransform)Transform.Parent!).Rect.Width);
        _slotX = step * (index - (count - 1) / 2f) - excess / 2;
    }

    /// <summary>Moves to the left of the row's middle, where the next chest is about to burst.</summary>
    public void StepAside(int index, int count) => _slotX = (Rect.Rect.Width + offset) * (index - count - 0.5f);

    public void Finish()
    {
        if (_phase < Phase.Sliding)
            Turn();
        _phase = Phase.Lying;
    }

    /// <summary>Called by the animation clip at the moment in which the card's face comes into view.</summary>
    public void ShowFace() => sound.PlayOneShot(turnSound);

    protected override void OnFrame()
    {
        _seconds += Clock.FrameTime;
        if (_phase == Phase.InChest && _seconds >= 0)
        {
            _phase = Phase.Rising;
            animator.SetTrigger("Rise");
            sound.Play();
        }
        if (_phase == Phase.Rising && _seconds >= RiseSeconds)
        {
            _phase = Phase.Sliding;
            Turn();
        }
        if (_phase == Phase.Sliding)
        {
            var part = MathF.Min(1, (_seconds - RiseSeconds) / timeLerp);
            Rect.AnchoredPosition = new(_slotX * curve.Evaluate(part), 0);
            _phase = part < 1 ? Phase.Sliding : Phase.Lying;
        }
        else if (_phase == Phase.Lying)
        {
            var step = MathF.Max(1, MathF.Abs(_slotX - Rect.AnchoredPosition.X) * ShiftRate * Clock.FrameTime);
            Rect.AnchoredPosition = Blend.MoveTowards(Rect.AnchoredPosition, new Vector2(_slotX, 0), step);
        }
    }

    private void Turn() => animator.SetTrigger("Rotation");
}
