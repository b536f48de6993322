using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Names and describes one ability beside a hero.</summary>
public sealed class AbilityInfoView : Behaviour
{
    public new Text? Name;
    public Text? Description;

    public void SetData(AbilityDataAsset ability)
    {
        Name?.Value = ability.CatalogItem.DisplayName;
        Description?.Value = ability.CatalogItem.Description;
    }
}
