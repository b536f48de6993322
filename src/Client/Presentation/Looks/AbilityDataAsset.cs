using Thornmaw.Engine;
using Thornmaw.Lockstep;

namespace Thornmaw.Client;

/// <summary>How an ability is used and what it looks like to be hit by it.</summary>
public sealed class AbilityDataAsset : DataAsset
{
    public string DisplayName = "";
    public string ItemId = "";
    public Sprite? UIIcon;

    /// <summary>The shape on the ground that shows what the ability will cover.</summary>
    public ShapeKind PreviewType;

    public Sequence? Attack;
    public Sequence? GotHit;
}

/// <summary>How a finishing move is played on both sides; the second pair is for beasts.</summary>
public sealed class FatalityDataAsset : DataAsset
{
    public Sequence? Attack;
    public Sequence? GotHit;
    public Sequence? Attack_Alt;
    public Sequence? GotHit_Alt;
}

/// <summary>The colour of a camp's treasure.</summary>
public sealed class CampDataAsset : DataAsset
{
    public Color CampColor = Color.White;
}
