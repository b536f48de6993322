using Thornmaw.Engine;
using Vexil.extensions.mediation;
using ZindleTools.UI;

namespace Thornmaw.Client;

/// <summary>The panel that describes a skin before it is bought.</summary>
public sealed class StoreHeroPurchasePreview : View
{
    public Text heroName = null!;
    public Text heroDescription = null!;
    public Text heroAbilityAuto = null!;
    public Text heroAbilityA = null!;
    public Text heroAbilityB = null!;
    public Image abilityAutoImage = null!;
    public Image abilityAImage = null!;
    public Image abilityBImage = null!;
    public Slider HeroHealthSlider = null!;
    public Slider HeroAttackSlider = null!;
    public Slider HeroDefenseSlider = null!;
    public Slider HeroSpeedSlider = null!;

    // The stat that fills each bar.
    public float MaxHealthSliderValue = 1;
    public float MaxAttackSliderValue = 1;
    public float MaxDefenseSliderValue = 1;
    public float MaxSpeedSliderValue = 1;

    public Image currencyType = null!;
    public InterpelatedTextCounter priceCounter = null!;
    public Color priceColor = Color.White;
    public Button purchaseButton = null!;
    public LiveFigure figure = null!;
    public RarityLight rarity = null!;
}
