using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Lets sparks fly from a character that is hurt, on the side of whoever hurt it: the more damage, the more of them.</summary>
public sealed unsafe class CharacterOnHitEffect : Behaviour
{
    public ParticleFXController? fxPrefab;
    public Transform? container;
    public EntityPrefabRoot? entityRoot;
    public float randomRadius = 0.6f;
    public SizeCategoryElement[] sizeCategories = SizeCategoryElement.Usual;

    /// <summary>Less damage makes no burst.</summary>
    public float damageThreshold;

    /// <summary>Seconds in which only a bigger hit makes another burst.</summary>
    public float spawnCooldown = 0.15f;

    private CharacterViewVisionHandler? _vision;
    private string _sizeCategory = "";
    private EntityRef _measured;
    private float previousDamage;
    private double nextDamageTimestep;

    protected override void OnCreated()
    {
        entityRoot ??= SceneObject.GetComponentInParent<EntityPrefabRoot>();
        _vision = SceneObject.GetComponentInParent<CharacterViewVisionHandler>();
    }

    protected override void OnEnabled()
    {
        this.Listen<EventOnCharacterDamaged>(OnCharacterDamaged);
        nextDamageTimestep = 0;
    }

    private void OnCharacterDamaged(EventOnCharacterDamaged damaged)
    {
        if (entityRoot == null || entityRoot.EntityRef != (EntityRef)damaged.Character || fxPrefab is not { } template || !TryMeasure())
            return;
        if (_vision is { GetIsShowing: false })
            return;
        var (damage, now) = (damaged.Damage.AsFloat, Clock.SinceSceneLoad);
        if (damage < damageThreshold || damage <= 0 || (now < nextDamageTimestep && damage <= previousDamage))
            return;
        (previousDamage, nextDamageTimestep) = (damage, now + spawnCooldown);

        var way = Dice.InUnitSphere();
        if (damaged.Sender.TryGetCharacterView(out var sender) && sender.Transform.Position != Transform.Position)
            way += Vector3.Normalize(sender.Transform.Position - Transform.Position) * randomRadius;
        var burst = PoolController.SpawnInstance(template, container);
        burst.Transform.Position = Transform.Position + way * Dice.Range(randomRadius / 2, randomRadius);
        if (SizeCategoryElement.StrengthOf(damage, sizeCategories) is { } strength)
            burst.SizeProfile = ProfileNames.Of(_sizeCategory, strength);
        PoolController.SetInstanceActive(burst.SceneObject, true);
    }

    /// <summary>Reads the size of the body again when the pooled view shows another character.</summary>
    private bool TryMeasure()
    {
        if (_measured == entityRoot!.EntityRef)
            return true;
        var character = LockstepGame.Frame is { } frame ? frame.GetCharacter(entityRoot.EntityRef) : null;
        if (character == null)
            return false;
        (_measured, _sizeCategory) = (entityRoot.EntityRef, Looks.Of<CharacterDataAsset>(character->CharacterData)?.sizeCategory ?? "medium");
        return true;
    }
}
