using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>How players aim with a hero.</summary>
public enum ControllerAssistType
{
    Arrow = 0,
    Cursor = 1,
}

/// <summary>How large a hero is, which tells how the stage of the menu places it.</summary>
public enum HeroBuild
{
    LargeBeast = 0,
    SmallBeast = 1,
    Human = 2,
}

/// <summary>What all skins of a hero share.</summary>
public class HeroDataAsset : CharacterDataAsset
{
    /// <summary>The hero's place in the list of heroes.</summary>
    public int Index;

    public HeroBuild Build = HeroBuild.Human;

    /// <summary>Seconds that the hero takes to turn.</summary>
    public float RotationLerpRatio = 0.1f;

    /// <summary>Metres above the ground.</summary>
    public float healthBarHeightOffset = 3;

    public ControllerAssistType controllerAssistType;

    public new HeroData Settings => (HeroData)AssetObject;

    /// <summary>The plain skin first, then the others by rarity.</summary>
    public SkinDataAsset[] Skins =>
        [.. Looks.Wrappers<SkinDataAsset>().Where(skin => skin.IsOffered && skin.Hero == this).OrderBy(skin => skin.SkinData.Rarity)];

    public AbilityDataAsset? BasicAbility => Looks.Wrapper(Settings.BasicAbility.Guid) as AbilityDataAsset;

    /// <summary>Null when the hero has fewer abilities.</summary>
    public AbilityDataAsset? SpecialAbility(int index) => Looks.Wrapper(Settings.SpecialAbilities.ElementAtOrDefault(index).Guid) as AbilityDataAsset;
}
