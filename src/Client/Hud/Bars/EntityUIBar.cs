using Thornmaw.Engine;
using Thornmaw.Simulation;
using ZindleTools.UI;

namespace Thornmaw.Client;

/// <summary>The bar that floats above a character, with its name, its health and the effects on it.</summary>
public sealed unsafe class EntityUIBar : InterfaceBehaviour
{
    private const float MinorTick = 25;
    private const float MajorTick = 100;

    /// <summary>Changes below this share of the full health aren't animated.</summary>
    private const float ImpactThreshold = 0.025f;

    private const float FlashTime = 0.75f;
    private static readonly Color HealFlash = new(0.5f, 1, 0.5f);

    /// <summary>The whole bar: hidden while the character is off the screen, or unseen by the player's team.</summary>
    public CanvasGroup TopCanvasGroup = null!;

    /// <summary>The usual bar, and the one for the view from above.</summary>
    public CanvasGroup GameplayGroup = null!;

    public CanvasGroup TopDownGroup = null!;

    /// <summary>How the bar is laid out for heroes and for everybody else.</summary>
    public CanvasGroup HeroUIParent = null!;

    public CanvasGroup MobUIParent = null!;
    public UITickMarks? tickMarks;
    public ImpactHealthbar? heroHealthbar;
    public ImpactHealthbar? mobHealthbar;
    public Image? heroScreenHPBarImage;
    public Image? mobScreenHPBarImage;
    public Image? heroBurn;
    public Image? heroSlow;
    public Image? heroStun;
    public Image? heroSprint;
    public Image? mobBurn;
    public Image? mobSlow;
    public Image? mobStun;
    public Image? mobSprint;
    public Image? heroAttackBoost;
    public Image? heroHealthBoost;

    /// <summary>The frame of the level number, in the bar's colour, which tells the hero's side.</summary>
    public Image? heroLevelEdge;

    public Text? HeroNamePlate;
    public InterpelatedTextCounter? HeroLevelNumberDisplay;

    /// <summary>Shown while an enemy hero is close, seen or not.</summary>
    public Image? dinoSenseImage;

    /// <summary>Shown while the hero hides in brush.</summary>
    public Image? hiddenImage;

    /// <summary>In the view from above: the health that running effects will leave, and the health now.</summary>
    public Image? topDownSlider;

    public Image? topDownOTSlider;

    /// <summary>Tells heroes apart in the view from above, where their bodies are too small for that.</summary>
    public Image? topDownPortrait;

    /// <summary>Around the portrait, in the colour of the bar.</summary>
    public Image? topDownEdge;

    public EmoteRenderer emoteRenderer = new();
    public Curve flashCurve = Curve.Parse("0 0, 0.15 0, 1 1");

    private EntityKindOfBar _kind;
    private ImpactHealthbar? healthbar;
    private Image? ScreenHPBarImage;
    private Color _myColor;
    private bool isOn = true;
    private bool forceOff;
    private bool topDownActivated;
    private float _flashLeft;
    private bool _isBot;

    private enum EntityKindOfBar
    {
        Pet = 0,
        Hero = 1,
        Other = 2,
    }

    public CharacterView? entityView { get; private set; }

    /// <summary>A pet's bar is attached to its hero's bar and moves with it.</summary>
    public bool IsPartOfAnother { get; set; }

    public bool PlayerHidden
    {
        get => IsShown(hiddenImage);
        set => Show(hiddenImage, value);
    }

    public bool OnDinoSensed
    {
        get => IsShown(dinoSenseImage);
        set => Show(dinoSenseImage, value);
    }

    public Color Color => _myColor;

    private Image? BurnImage => ByKind(heroBurn, mobBurn);
    private Image? SlowImage => ByKind(heroSlow, mobSlow);
    private Image? StunImage => ByKind(heroStun, mobStun);
    private Image? SprintImage => ByKind(heroSprint, mobSprint);

    public CharacterView? GetTarget() => entityView;

    public void SetTarget(CharacterView view, Character* character)
    {
        entityView = view;
        view.uiBar = this;
        var data = character->CharacterData;
        var isHero = data.Type() == CharacterType.Hero;
        _kind = isHero ? EntityKindOfBar.Hero : data.SubType() == CharacterSubType.PetMob ? EntityKindOfBar.Pet : EntityKindOfBar.Other;
        // The layout that isn't used is switched off, because it would cost time even unseen.
        HeroUIParent.SceneObject.SetActive(isHero);
        MobUIParent.SceneObject.SetActive(!isHero);
        emoteRenderer.EmoteRoot.OrNothing()?.SceneObject.SetActive(isHero);
        (healthbar, ScreenHPBarImage) = isHero ? (heroHealthbar, heroScreenHPBarImage) : (mobHealthbar, mobScreenHPBarImage);
        _myColor = HealthBarHelper.ColorOf(view, character);
        Paint(_myColor);
        _flashLeft = 0;
        (PlayerHidden, OnDinoSensed) = (false, false);
        ResetEffectIcons();
        healthbar?.SetHealthPercent(HealthPart(character));
        if (!isHero)
            return;
        ShowName(character);
        foreach (var edge in new[] { heroLevelEdge, topDownEdge })
            edge?.Color = _myColor;
        topDownPortrait?.Sprite = Looks.Of<SkinDataAsset>(character->CharacterData)?.MapSprite_128;
        HeroLevelNumberDisplay?.SetCurrentValue(character->CharacterStatus.Stats.Level + 1);
        UpdateTickMarks(view.EntityRef);
    }

    /// <summary>Updates the bar from the character's state in the match.</summary>
    internal void Follow(Frame frame, Character* character)
    {
        ref readonly var status = ref character->CharacterStatus;
        var data = character->CharacterData;
        var maximum = data.MaxHealth(frame, character).AsFloat;
        if (_kind == EntityKindOfBar.Hero && _isBot != character->AICharacterStatus.IsAI)
            ShowName(character);
        UpdateHealth(status.Health.AsFloat, status.HealthStatusEffect.Value.AsFloat, maximum);
        healthbar?.Follow(maximum > 0 ? status.Health.AsFloat / maximum : 0);
        // A tamed boss changes sides when the other team takes its camp.
        if (HealthBarHelper.ColorOf(entityView!, character) is var colour && colour != _myColor)
            Paint(_myColor = colour);
        // Before play begins every speed is 0, which would look like a stun.
        if (frame.Global->GameController.State == GameState.Running && data.GetStatsForLevel(0).Speed != 0
            && data.Speed(frame, character) is var speed && speed > 0)
            Slowed((status.Speed / speed).AsFloat);
        AttackBoost(status.AttackStatusEffect.Duration > 0);
        HealthBoost(status.HealthStatusEffect.Duration > 0 && status.HealthStatusEffect.Value < 0);
        Flash();
        ShowLife(status.IsDead);
    }

    /// <summary>For a character without an active view, or one that the match no longer has.</summary>
    internal void Hide() => (GameplayGroup.Alpha, TopDownGroup.Alpha) = (0, 0);

    /// <param name="overTime">Health that a running effect will still take; negative if it heals.</param>
    public void UpdateHealth(float health, float overTime, float maximum)
    {
        Show(BurnImage, overTime > 0.05f);
        // The sliders below are seen only in the view from above.
        if (!topDownActivated || maximum <= 0)
            return;
        Fill(topDownSlider, (health - overTime) / maximum);
        Fill(topDownOTSlider, health / maximum);
    }

    public void UpdateTickMarks(EntityRef entity)
    {
        var character = LockstepGame.Frame is { } frame ? frame.GetCharacter(entity) : null;
        if (character == null || !tickMarks.IsAlive())
            return;
        var maximum = character->CharacterData.MaxHealth(LockstepGame.Frame!, character).AsFloat;
        tickMarks.MinorTicks = tickMarks.MinorTicks with { count = maximum / MinorTick };
        tickMarks.MajorTicks = tickMarks.MajorTicks with { count = maximum / MajorTick };
    }

    public void OnScreen(bool on)
    {
        if (on == isOn)
            return;
        isOn = on;
        if (!forceOff)
            TopCanvasGroup.Alpha = on ? 1 : 0;
    }

    /// <summary>Called when the player's team gains or loses sight of the character.</summary>
    public void VisionChange(bool on)
    {
        forceOff = !on;
        TopCanvasGroup.Alpha = on && isOn ? 1 : 0;
    }

    public void OnLevelUp(int level) => HeroLevelNumberDisplay?.SetCurrentValue(level);

    /// <param name="factor">The character's current speed divided by its usual speed.</param>
    public void Slowed(float factor)
    {
        Show(StunImage, factor <= 0);
        Show(SlowImage, factor is > 0 and < 1);
        Show(SprintImage, factor > 1);
    }

    public void AttackBoost(bool on) => Show(heroAttackBoost, on);

    public void HealthBoost(bool on) => Show(heroHealthBoost, on);

    public void TopDownActivated(bool on)
    {
        topDownActivated = on;
        GameplayGroup.Alpha = on ? 0 : 1;
        if (_kind == EntityKindOfBar.Hero)
            TopDownGroup.Alpha = on ? 1 : 0;
        TopDownGroup.SceneObject.SetActive(on && _kind == EntityKindOfBar.Hero);
    }

    public void ResetEffectIcons()
    {
        Show(BurnImage, false);
        Show(SlowImage, false);
        Show(StunImage, false);
        Show(SprintImage, false);
        AttackBoost(false);
        HealthBoost(false);
    }

    protected override void OnEnabled()
    {
        this.Listen<EventOnCharacterDamaged>(Damaged);
        this.Listen<EventOnCharacterRespawn>(Respawned);
        this.Listen<EventOnCharacterAppliedUpgrade>(AppliedUpgrade);
        NotificationMessageManager.QueueMessage.AddListener(emoteRenderer.Say);
        emoteRenderer.Prepare(this);
    }

    protected override void OnDisabled()
    {
        NotificationMessageManager.QueueMessage.RemoveListener(emoteRenderer.Say);
    }

    private static bool IsShown(Image? image) => image.IsAlive() && image.SceneObject.ActiveSelf;

    private static void Show(Image? image, bool on)
    {
        if (image.IsAlive() && image.SceneObject.ActiveSelf != on)
            image.SceneObject.SetActive(on);
    }

    private static void Fill(Image? image, float part)
    {
        if (image.IsAlive())
            image.FillAmount = part;
    }

    private Image? ByKind(Image? hero, Image? other) => _kind switch
    {
        EntityKindOfBar.Hero => hero,
        EntityKindOfBar.Other => other,
        _ => null,
    };

    private Character* Find(EntityRef entity) =>
        entityView.IsAlive() && entity == entityView.EntityRef && LockstepGame.Frame is { } frame ? frame.GetCharacter(entity) : null;

    private static float HealthPart(Character* character)
    {
        var maximum = character->CharacterData.MaxHealth(LockstepGame.Frame!, character);
        return maximum > 0 ? (character->CharacterStatus.Health / maximum).AsFloat : 0;
    }

    private void ShowName(Character* hero)
    {
        _isBot = hero->AICharacterStatus.IsAI;
        if (HeroNamePlate.IsAlive())
            HeroNamePlate.Value = PlayerNames.Of(hero);
    }

    private void ShowLife(bool isDead)
    {
        if (!isOn || topDownActivated && _kind != EntityKindOfBar.Hero)
            return;
        (topDownActivated ? TopDownGroup : GameplayGroup).Alpha = isDead ? 0 : 1;
    }

    private void Damaged(EventOnCharacterDamaged damaged)
    {
        var character = Find(damaged.Character);
        if (character == null)
            return;
        var part = HealthPart(character);
        var maximum = character->CharacterData.MaxHealth(LockstepGame.Frame!, character).AsFloat;
        if (MathF.Abs(damaged.Damage.AsFloat) >= maximum * ImpactThreshold)
            healthbar?.AddImpact(part);
        else
            healthbar?.Follow(part);
        if (entityView!.flashBarsOnDamage && damaged.Damage < 0)
            _flashLeft = FlashTime;
    }

    private void Respawned(EventOnCharacterRespawn respawned)
    {
        if (Find(respawned.Character) == null)
            return;
        UpdateTickMarks(respawned.Character);
        healthbar?.SetHealthPercent(1);
    }

    private void AppliedUpgrade(EventOnCharacterAppliedUpgrade upgrade)
    {
        var character = _kind == EntityKindOfBar.Hero ? Find(upgrade.Character) : null;
        if (character == null)
            return;
        UpdateTickMarks(upgrade.Character);
        healthbar?.SetHealthPercent(HealthPart(character));
    }

    private void Flash()
    {
        if (_flashLeft <= 0)
            return;
        _flashLeft -= Clock.SmoothFrameTime;
        Paint(_flashLeft <= 0 ? _myColor : Color.Lerp(HealFlash, _myColor, flashCurve.Evaluate(1 - _flashLeft / FlashTime)));
    }

    private void Paint(Color colour)
    {
        if (ScreenHPBarImage.IsAlive())
            ScreenHPBarImage.Color = colour;
        if (topDownSlider.IsAlive())
            topDownSlider.Color = colour;
    }
}
