namespace Thornmaw.Services;

/// <summary>The frame that a skin asks for around its card.</summary>
public enum FrameColorEnum
{
    None = 0,
    Yellow = 1,
    Red = 2,
}

/// <summary>What the catalogue says of a skin, beside its name and picture.</summary>
public sealed class Skin
{
    public string ReleaseDate = "";
    public FrameColorEnum FrameColorEnum;
    public string FrameText = "";

    /// <summary>From 0, a hero's plain skin, to 4.</summary>
    public int Rarity;

    public string heroId = "";

    /// <summary>The model that it is drawn on in the menu.</summary>
    public string SkinBase = "";

    /// <summary>The hero's keys that this skin changes.</summary>
    public string skinOverrideJson = "";

    /// <summary>The emote that a bot in this skin sends after a kill; empty for none.</summary>
    public string AITauntOnKill = "";
}
