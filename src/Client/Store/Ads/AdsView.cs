using Thornmaw.Engine;
using Vexil.extensions.mediation;
using ZindleTools.UI;

namespace Thornmaw.Client;

/// <summary>The store's page that offers a chest for watching the video.</summary>
public sealed class AdsView : View
{
    public ChestRarity chestRarity = ChestRarity.Red;

    /// <summary>The button's text if the server's title data has none.</summary>
    public string AdReadyText = "";

    public string AdTimerText = "";
    public Text AdText = null!;
    public TimerToTextRenderer AdTimer = null!;
    public Button ShowAdButton = null!;
}
