using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>
/// Spawns an effect when an ability appears. Its size depends on the ability's damage and the user's body, and its colours on
/// which of the hero's abilities it is.
/// </summary>
public sealed unsafe class FXOnAbilitySpawn : Behaviour
{
    private const string basicAttackColorProfile = "Basic";
    private const string AbilityAColorProfile = "AbilityA";
    private const string AbilityBColorProfile = "AbilityB";

    /// <summary>Where the effect appears; here when not set.</summary>
    public Transform? container;

    public EntityPrefabRoot? entityRoot;
    public ParticleFXController? fxPrefab;
    public string defaultSizeProfile = "medium_medium";
    public string defaultColorProfile = basicAttackColorProfile;

    /// <summary>When false, the effect comes only with a call of <see cref="SpawnFX"/>.</summary>
    public bool spawnOnEnable = true;

    public SizeCategoryElement[] sizeCategories = SizeCategoryElement.Usual;

    private string? _sizeProfile;
    private string _colorProfile = basicAttackColorProfile;

    /// <summary>Spawns the effect, as often as it is called.</summary>
    public void SpawnFX()
    {
        if (fxPrefab == null || _sizeProfile == null)
            return;
        var pose = container.OrNothing() ?? Transform;
        var ability = Find();
        var effect = PoolController.SpawnInstance(fxPrefab);
        effect.Transform.Position =
            container == null && ability != null && ability->AbilityData is AOEAbilityData area ? PlaceOf(ability, area) : pose.Position;
        effect.Transform.Rotation = pose.Rotation;
        (effect.SizeProfile, effect.ColorProfile) = (_sizeProfile, _colorProfile);
        PoolController.SetInstanceActive(effect.SceneObject, true);
    }

    protected override void OnCreated() => entityRoot ??= SceneObject.GetComponentInParent<EntityPrefabRoot>();

    protected override void OnEnabled()
    {
        ChooseProfiles();
        if (spawnOnEnable)
            SpawnFX();
    }

    /// <summary>An area that begins at its user shows the effect there: its middle may lie metres ahead.</summary>
    private static Vector3 PlaceOf(Ability* ability, AOEAbilityData area) =>
        area.PinnedToCenter && ability->Sender.TryGetPrefabInstance(out var sender) ? sender.Transform.Position : AbilitySight.PlaceOf(ability);

    private void ChooseProfiles()
    {
        (_sizeProfile, _colorProfile) = (defaultSizeProfile, defaultColorProfile);
        var ability = Find();
        var sender = ability == null ? null : LockstepGame.Frame!.GetCharacter(ability->Sender);
        if (sender == null || sender->CharacterData is not HeroData hero)
            return;
        var data = ability->AbilityData;
        var strength = SizeCategoryElement.StrengthOf(data.GetStatsForLevel(ability).Damage.AsFloat, sizeCategories);
        if (strength != null && Looks.Of<CharacterDataAsset>(hero) is { } look)
            _sizeProfile = ProfileNames.Of(look.sizeCategory, strength);
        _colorProfile = hero.BasicAbility.Instance == data ? basicAttackColorProfile
            : hero.SpecialAbilities is [var first, ..] && first.Instance == data ? AbilityAColorProfile
            : hero.SpecialAbilities is [_, var second, ..] && second.Instance == data ? AbilityBColorProfile
            : defaultColorProfile;
    }

    private Ability* Find() => entityRoot != null && LockstepGame.Frame is { } frame ? frame.GetAbility(entityRoot.EntityRef) : null;
}
