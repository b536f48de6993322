using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>
/// Holds the actions that together show an ability, and what they all need to know of its user. The view is destroyed with the
/// last of them, and never used again.
/// </summary>
public sealed unsafe class AbilityActionRoot : Behaviour
{
    public EntityPrefabRoot? entityPrefabRoot;

    /// <summary>The reaction of characters that are hit.</summary>
    public GotHitImpl? GotHitSequence;

    private int _activeChildren;

    /// <summary>Whether the player's team saw the ability begin.</summary>
    public bool IsVisible { get; private set; }

    public bool IsActive { get; private set; }
    public EntityRef OwnerRef { get; private set; }
    public Team OwnerTeam { get; private set; }
    public HeroView? OwnerHeroView { get; private set; }

    public void AddActiveChild() => _activeChildren++;

    public void RemoveActiveChild(SceneObject? graphic)
    {
        graphic?.Destroy();
        if (--_activeChildren <= 0)
            Despawn();
    }

    public bool EntityRefAreEqual(EntityRef ability) => entityPrefabRoot != null && entityPrefabRoot.EntityRef == ability;

    /// <summary>The ability in the newest frame, or null.</summary>
    public Ability* GetAbilityPointer() =>
        entityPrefabRoot != null && LockstepGame.Frame is { } frame ? frame.GetAbility(entityPrefabRoot.EntityRef) : null;

    public void ScaleGraphic(SceneObject? graphic)
    {
        var ability = GetAbilityPointer();
        if (IsActive && ability != null)
            AbilityScale.Apply(ability, graphic);
    }

    public void Despawn()
    {
        IsActive = false;
        SceneObject.Destroy();
    }

    protected override void OnEnabled()
    {
        var ability = GetAbilityPointer();
        if (ability == null)
        {
            Log.Warning("Ability prefabs must be disabled by default.", this);
            Despawn();
            return;
        }
        (IsActive, OwnerRef, OwnerTeam) = (true, ability->Sender, AbilitySight.TeamOf(ability));
        OwnerHeroView = ability->Sender.TryGetPrefabInstance(out var owner) ? owner.SceneObject.GetComponentInChildren<HeroView>() : null;
        IsVisible = AbilitySight.IsVisible(ability);
    }
}
