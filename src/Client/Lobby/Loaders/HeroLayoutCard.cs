using System.Globalization;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>One player before a match: skin, name, stat boosts, killstreak, and whether ready. Every part is optional.</summary>
public sealed class HeroLayoutCard : Behaviour, IuiLoader<RuntimePlayer>, IuiLoader<RuntimePlayer, ProfileStatBoosts>, IuiLoader<SkinDataAsset>
{
    public Slider? ProgressBar;
    public SceneObject? Selected;
    public Image? ReadyIcon;

    /// <summary>The card's own control when unset.</summary>
    public Selectable? selectionComponent;

    public SkinUILoader? skinUiLoader;
    public Text? HeroName;
    public CatalogItemUILoader? killstreakLoader;
    public Text? healthValueText;
    public Text? speedValueText;
    public Text? attackValueText;
    public Text? armorValueText;

    public bool IsSelected { get; private set; }

    public bool IsReady
    {
        get;
        set
        {
            field = value;
            ReadyIcon?.SceneObject.SetActive(value);
        }
    }

    /// <summary>Red for a boost that the match has lowered, green for one that it has raised.</summary>
    public static Color ColorStats(int boosted, int baseline) =>
        boosted == baseline ? Color.White : Theme.Current.Color(boosted < baseline ? "Ember" : "Leaf");

    public void LoadToUI(SkinDataAsset? skin) => skinUiLoader?.LoadToUI(skin);

    public void LoadToUI(RuntimePlayer? player) => LoadToUI(player, new() { ArmorMod = -1, AttackMod = -1, HealthMod = -1, SpeedMod = -1 });

    /// <param name="unmodded">The player's upgrades before the match balanced them.</param>
    public void LoadToUI(RuntimePlayer? player, ProfileStatBoosts unmodded)
    {
        var skin = Looks.Wrapper(player?.CharacterData.Guid) as SkinDataAsset;
        SceneObject.SetActive(skin != null);
        if (player == null || skin == null)
            return;
        LoadToUI(skin);
        if (!string.IsNullOrWhiteSpace(player.Username))
            HeroName?.Value = player.Username;
        var boosts = player.ProfileStatBoosts;
        ShowBoost(healthValueText, boosts.HealthMod, unmodded.HealthMod);
        ShowBoost(speedValueText, boosts.SpeedMod, unmodded.SpeedMod);
        ShowBoost(attackValueText, boosts.AttackMod, unmodded.AttackMod);
        ShowBoost(armorValueText, boosts.ArmorMod, unmodded.ArmorMod);
        killstreakLoader?.LoadToUI((Looks.Wrapper(player.KillstreakData.Guid) as KillstreakDataAsset)?.CatalogItem);
        IsReady = false;
        TrySetSelected(false);
        UpdateProgress(0);
    }

    public bool TrySetSelected(bool value)
    {
        IsSelected = value;
        selectionComponent ??= GetComponent<Selectable>();
        selectionComponent?.Enabled = !value;
        Selected?.SetActive(value);
        return true;
    }

    public void UpdateProgress(float progress)
    {
        ProgressBar?.Value = progress;
        ProgressBar?.SceneObject.SetActive(true);
    }

    private static void ShowBoost(Text? text, int boost, int baseline)
    {
        text?.Value = boost.ToString("D2", CultureInfo.InvariantCulture);
        text?.Color = ColorStats(boost, baseline);
    }
}
