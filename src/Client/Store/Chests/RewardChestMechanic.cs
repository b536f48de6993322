using Thornmaw.Engine;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>The home screen's tile of the chest that battle tokens open.</summary>
public sealed class RewardChestMechanic : View
{
    public ChestRarity rarity = ChestRarity.Blue;
    public Button _battleChestButton = null!;
    public SceneObject _battleChestHighlight = null!;
    public Slider _battleTokenSlider = null!;
    public AudioClip clickSound = null!;
    public Text amount = null!;
    public SceneObject indicator = null!;
}
