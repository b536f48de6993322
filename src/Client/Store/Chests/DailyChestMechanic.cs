using Thornmaw.Engine;
using Vexil.extensions.mediation;
using ZindleTools.UI;

namespace Thornmaw.Client;

/// <summary>The home screen's tile of the free chest.</summary>
public sealed class DailyChestMechanic : View
{
    public ChestRarity chestRarity = ChestRarity.Green;
    public Button _dailyChestButton = null!;
    public SceneObject _dailyChestHighlight = null!;
    public TimerToTextRenderer _dailyChestTime = null!;
    public AudioClip clickSound = null!;
    public SceneObject indicator = null!;
}
