using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Shows how rare a thing is: as light behind its picture, and as a word.</summary>
public sealed class RarityLight : Behaviour
{
    private static readonly string[] Names = ["Common", "Uncommon", "Rare", "Epic", "Legendary"];

    public Graphic? Light;
    public Text? Caption;

    /// <param name="rarity">From 0 to 4.</param>
    public static Color ColorOf(int rarity) => Theme.Current.Color($"Rarity{Math.Clamp(rarity, 0, Names.Length - 1)}");

    public static string NameOf(int rarity) => Names[Math.Clamp(rarity, 0, Names.Length - 1)];

    public void Show(int rarity)
    {
        Light?.Color = ColorOf(rarity);
        Caption?.Value = NameOf(rarity);
    }
}
