using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>A class of damage: everything above its threshold, unless a higher class takes it.</summary>
[Storable]
public struct SizeCategoryElement
{
    public float threshold;

    /// <summary>The second half of a size profile's name.</summary>
    public string strength;

    public SizeCategoryElement(float threshold, string strength) => (this.threshold, this.strength) = (threshold, strength);

    internal static SizeCategoryElement[] Usual => [new(32, "heavy"), new(16, "medium"), new(5, "weak")];

    /// <summary>The class of a damage, or nothing for what is too little to belong to one.</summary>
    internal static string? StrengthOf(float damage, SizeCategoryElement[] categories)
    {
        foreach (var category in categories)
        {
            if (damage > category.threshold)
                return category.strength;
        }
        return null;
    }
}
