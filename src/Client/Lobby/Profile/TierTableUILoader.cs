using Corvane.AssetBundles;
using Thornmaw.Engine;
using Thornmaw.Services;
using ZindleTools.UI;

namespace Thornmaw.Client;

/// <summary>Shows one tier of ranked play: its badge, its title and the ratings between which it lies. Every part is optional.</summary>
public sealed class TierTableUILoader : Behaviour, IuiLoader<TierTable>
{
    public InterpelatedTextCounter? TierLevelCounter;
    public Text? TierLevelText;
    public Text? TierTitleText;
    public Image? image;
    public InterpelatedTextCounter? demoteTextCounter;
    public Text? demoteText;
    public InterpelatedTextCounter? promoteTextCounter;
    public Text? promoteText;
    public bool disableOnNull;

    public void LoadToUI(TierTable? row)
    {
        if (!this.ShowFor(row, disableOnNull))
            return;
        Show(row.Tier, TierLevelCounter, TierLevelText);
        TierTitleText?.Value = row.Title;
        image?.Sprite = ResourceLoaderService.Load<Sprite>(row.RankBadge);
        image?.Enabled = image.Sprite != null;
        Show(row.Demote, demoteTextCounter, demoteText);
        Show(row.Promote, promoteTextCounter, promoteText);
    }

    private static void Show(int number, InterpelatedTextCounter? counter, Text? text)
    {
        if (counter != null)
            counter.SetTargetValue(number);
        else
            text?.Value = $"{number}";
    }
}
