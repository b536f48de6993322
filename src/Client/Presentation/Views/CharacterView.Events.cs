using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

// How the view reacts to events of the match. Every view hears the events of all characters, so each handler first checks
// whether the event is about its own.
public unsafe partial class CharacterView
{
    private static readonly int IsDeadParameter = Animator.Hash("IsDead");
    private static readonly FP SlowestShownHealing = FP.One / 4;
    private static readonly string[] Blows = ["Attack", "AbilityA", "AbilityB"];

    private void ListenToMatch()
    {
        this.Listen<EventOnCharacterRespawn>(HearRespawn, Until.Destroyed);
        this.Listen<EventOnCharacterDeath>(HearDeath, Until.Destroyed);
        this.Listen<EventOnAbilityUsed>(OnAbilityUsed, Until.Destroyed);
        this.Listen<EventOnCharacterHit>(OnCharacterHit, Until.Destroyed);
        this.Listen<EventOnCharacterDamaged>(OnCharacterDamaged, Until.Destroyed);
        this.Listen<EventOnFatalityUsed>(OnFatalityUsed, Until.Destroyed);
    }

    /// <summary>The view is in use for that character.</summary>
    private protected bool Shows(EntityRef entity) => _isSetUp && entity == EntityRef;

    private void HearRespawn(EventOnCharacterRespawn respawn)
    {
        if (Shows(respawn.Character))
            Respawn(respawn);
    }

    private void HearDeath(EventOnCharacterDeath death)
    {
        if (Shows(death.Character))
            Death(death);
    }

    private void OnAbilityUsed(EventOnAbilityUsed used)
    {
        if (!Shows(used.Character) || used.Ability.Asset is not { } ability)
            return;
        if (Looks.Of<AbilityDataAsset>(ability) is not { } look)
        {
            Strike(ability);
            return;
        }
        if (((EntityRef)used.Target).TryGetCharacterView(out var target))
            SequenceController?.Play(look.Attack, SceneObject, target.SceneObject);
        else
        {
            SequenceController?.Play(look.Attack, SceneObject, null);
            if (PlayerTelemetry.Counts(EntityRef))
                PlayerTelemetry.Enqueue("abilityUsed", ("ability", look.CatalogItem.DisplayName), ("ability_id", look.CatalogItem.ItemId));
        }
    }

    /// <summary>An ability without a look of its own still plays an attack animation.</summary>
    private void Strike(AbilityData ability)
    {
        var special = Find(EntityRef)->CharacterData is HeroData hero ? Array.FindIndex(hero.SpecialAbilities, link => link.Guid == ability.Guid) : -1;
        charcterViewAnimatorController?.TrySetTrigger(Blows[special + 1]);
    }

    private void OnCharacterHit(EventOnCharacterHit hit)
    {
        if (!Shows(hit.Character))
            return;
        var victim = Find(EntityRef);
        var sender = Find(hit.Sender);
        if (victim == null || sender == null || hit.Ability.Asset is not { } ability || Looks.Of<AbilityDataAsset>(ability) is not { } look)
            return;
        var helps = ability.GetStatsForLevel(0).OnHitEffects is [{ IsFriendly: true }, ..];
        if (helps == (victim->CharacterStatus.Team == sender->CharacterStatus.Team))
            SequenceController?.Play(look.GotHit, SceneObject, null);
    }

    private void OnCharacterDamaged(EventOnCharacterDamaged damaged)
    {
        if (!Shows(damaged.Character) || !IsVisible || DamageNumbersManager.Instance.OrNothing() is not { } numbers || damaged.Damage == 0)
            return;
        var amount = FPMath.Abs(damaged.Damage);
        // Wounds heal slowly by themselves, which would keep a number over the hero for minutes.
        if (damaged.Damage < 0 && amount < SlowestShownHealing && damaged.Sender == damaged.Character)
            return;
        if (IsPlayedHere(EntityRef))
        {
            if (damaged.Damage > 0)
                numbers.LocalPlayerTookDamage(amount, this);
            else
                numbers.LocalPlayerGotHealed(amount, this);
        }
        else if (IsPlayedHere(damaged.Sender))
        {
            if (damaged.Damage > 0)
                numbers.LocalPlayerDidDamage(amount, this);
            else
                numbers.LocalPlayerDidHealing(amount, this);
        }
    }

    private void OnFatalityUsed(EventOnFatalityUsed used)
    {
        var (isSender, isTarget) = (Shows(used.Sender), Shows(used.Target));
        if (!isSender && !isTarget)
            return;
        var sender = Find(used.Sender);
        var target = Find(used.Target);
        if (Looks.Of<FatalityDataAsset>(used.Fatality.Asset) is not { } look)
        {
            Log.Warning("fatalityAsset == null(return)", this);
            return;
        }
        if (isSender)
            RunFatalityAsSender(used, target, look);
        if (isTarget)
            RunFatalityAsTarget(used, sender, target, look);
    }

    private static bool IsPlayedHere(EntityRef entity)
    {
        var character = Find(entity);
        return character != null && LockstepGame.IsLocalPlayer(character->Player);
    }
}
