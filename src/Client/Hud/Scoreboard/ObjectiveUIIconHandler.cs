using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Lets an icon of the HUD react to what happens to the characters that pass its filters.</summary>
public sealed unsafe class ObjectiveUIIconHandler : Behaviour
{
    private static readonly int Active = Animator.Hash("Active");
    private static readonly int Damage = Animator.Hash("Damage");
    private static readonly int FlashActive = Animator.Hash("FlashActive");

    public Animator iconAnimator = null!;
    public bool iconDefaultActiveState = true;
    public Team[] teamFilter = [];

    /// <summary>Names of character data. When there are any, types don't matter.</summary>
    public string[] assetFilter = [];

    public CharacterType[] typeFilter = [];

    /// <summary>Must list the character too as soon as <see cref="typeFilter"/> lists anything.</summary>
    public CharacterSubType[] subTypeFilter = [];

    public bool triggerWhenFilteredCharacterDamaged;
    public bool triggerWhenFilteredCharacterDeath;
    public bool triggerWhenFilteredCharacterRespawn;
    public bool triggerWhenFilteredCharacterCapturedCamp;

    public bool ShouldIgnore(EntityRef entity)
    {
        var character = LockstepGame.Frame is { } frame ? frame.GetCharacter(entity) : null;
        if (character == null || teamFilter.Length > 0 && Array.IndexOf(teamFilter, character->CharacterStatus.Team) < 0)
            return true;
        var data = character->CharacterData;
        if (assetFilter.Length > 0)
            return Array.IndexOf(assetFilter, data.Name) < 0;
        return typeFilter.Length > 0 && (Array.IndexOf(typeFilter, data.Type()) < 0 || Array.IndexOf(subTypeFilter, data.SubType()) < 0);
    }

    protected override void OnEnabled()
    {
        iconAnimator.SetBool(Active, iconDefaultActiveState);
        if (triggerWhenFilteredCharacterDamaged)
            this.Listen<EventOnCharacterDamaged>(Damaged);
        if (triggerWhenFilteredCharacterDeath)
            this.Listen<EventOnCharacterDeath>(death => Activate(death));
        if (triggerWhenFilteredCharacterRespawn)
            this.Listen<EventOnCharacterRespawn>(respawn => Activate(respawn));
        if (triggerWhenFilteredCharacterCapturedCamp)
            this.Listen<EventOnCampCaptured>(CampCaptured);
    }

    // Healing raises the event too, and structures heal in every tick, even whole ones.
    private void Damaged(EventOnCharacterDamaged damaged)
    {
        if (damaged.Damage > 0 && !ShouldIgnore(damaged.Character))
            Trigger(Damage);
    }

    private void Activate(EventCharacterEvent happened)
    {
        if (!ShouldIgnore(happened.Character))
            iconAnimator.SetBool(Active, true);
    }

    private void CampCaptured(EventOnCampCaptured captured)
    {
        if (ShouldIgnore(captured.killer))
            return;
        iconAnimator.SetBool(Active, true);
        Trigger(FlashActive);
    }

    private void Trigger(int trigger)
    {
        iconAnimator.ResetTrigger(trigger);
        iconAnimator.SetTrigger(trigger);
    }
}
