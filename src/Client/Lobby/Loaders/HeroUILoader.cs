using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Shows a hero's three abilities.</summary>
public sealed class HeroUILoader : Behaviour
{
    public AbilityUILoader? m_optionalBasicAttackLoader;
    public AbilityUILoader? m_optionalSpecialAbilityALoader;
    public AbilityUILoader? m_optionalSpecialAbilityBLoader;

    public void LoadToUI(HeroDataAsset? hero)
    {
        SceneObject.SetActive(hero != null);
        if (hero == null || AssetDatabase.Current.Find<HeroData>(hero.Name) is not { } data)
            return;
        m_optionalBasicAttackLoader?.LoadToUI(Looks.Of<AbilityDataAsset>(data.BasicAbility.Instance));
        m_optionalSpecialAbilityALoader?.LoadToUI(Look(0));
        m_optionalSpecialAbilityBLoader?.LoadToUI(Look(1));

        AbilityDataAsset? Look(int special) =>
            special < data.SpecialAbilities.Length ? Looks.Of<AbilityDataAsset>(data.SpecialAbilities[special].Instance) : null;
    }
}
