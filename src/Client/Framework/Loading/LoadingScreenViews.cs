using Thornmaw.Engine;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>The menu's own loading window. Its surroundings stay visible when it closes.</summary>
public sealed class LoadingScreenView : WindowView
{
    public SceneObject? Environment;

    public override void OnShowWindow()
    {
        Environment.OrNothing()?.SetActive(true);
        base.OnShowWindow();
    }
}

/// <summary>The cards of both teams while a match loads.</summary>
public sealed class PlayerLoadingView : View
{
    public PlayerLoadingCardView[] RedPlayerLoadElements = [];
    public PlayerLoadingCardView[] BluePlayerLoadElements = [];
    public Text? DebugTotalStatsText;
}

/// <summary>The card of one player while a match loads.</summary>
public sealed class PlayerLoadingCardView : Behaviour
{
    public PlayerLoadElement playerLoadElement;

    /// <summary>The parts of a card.</summary>
    [Storable]
    public struct PlayerLoadElement
    {
        public SceneObject? Container;
        public Image? PortraitImage;
        public Slider? LoadingSlider;
        public Text? PlayerNameText;
        public Text? PlayerLevelText;
        public Text? HealthLevelText;
        public Text? SpeedLevelText;
        public Text? ArmorLevelText;
        public Text? AttackLevelText;
    }
}
