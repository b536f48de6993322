using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>How a character looks and sounds.</summary>
public class CharacterDataAsset : DataAsset
{
    /// <summary>The size class of its bursts: "small", "medium" or "large".</summary>
    public string sizeCategory = "medium";

    /// <summary>The name in the catalogue, by which events refer to it.</summary>
    public string ItemId = "";

    /// <summary>Words that the catalogue says of it, such as "dinosaur".</summary>
    public List<string> Tags = [];
}

/// <summary>How players aim with a hero.</summary>
public enum ControllerAssistType
{
    Arrow = 0,
    Cursor = 1,
}

/// <summary>What all skins of a hero share.</summary>
public class HeroDataAsset : CharacterDataAsset
{
    /// <summary>Seconds that the hero takes to turn.</summary>
    public float RotationLerpRatio = 0.1f;

    /// <summary>Metres above the ground.</summary>
    public float healthBarHeightOffset = 3;

    public ControllerAssistType controllerAssistType;
}

/// <summary>A hero as it is dressed: its rig and the colours that it wears.</summary>
public sealed class SkinDataAsset : HeroDataAsset
{
    /// <summary>The rig: body, animator, attach points.</summary>
    public SceneObject? GraphicPrefab;

    /// <summary>The body that the rig wears in place of its own; empty for that.</summary>
    public string Body = "";

    /// <summary>On the map and in portraits.</summary>
    public Sprite? MapSprite_128;

    /// <summary>What a bot says after a kill, by its catalogue name.</summary>
    public string AITauntOnKill = "";
}
