using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Turns characters' wishes to use an ability into live abilities, moves those and resolves what they hit.</summary>
public sealed unsafe partial class AbilitySystem
    : SystemBase, ISignalOnGameEnded, ISignalOnTriggerDynamic, ISignalOnTriggerStatic, ISignalOnCharacterUseAbility
{
    public override void Update(Frame frame)
    {
        if (frame.Global->GameController.State != GameState.Running)
            return;
        UpdateAbilities(frame);
        UpdateCharacters(frame);
    }

    public void OnGameEnded(Frame frame, Team winningTeam) => frame.DisableSystem<AbilitySystem>();

    /// <summary>Fires the ability that a character walked up to its target for.</summary>
    public void OnCharacterUseAbility(
        Frame frame, EntityRefCharacter characterRef, AssetRefAbilityData abilityRef, int abilityNum, FPVector2 aim)
    {
        var character = frame.GetCharacter(characterRef);
        var ability = abilityRef.Asset;
        if (character != null && ability != null && !(abilityNum == 0 && IsAskedForMore(frame, character)))
            UseAbility(frame, character, ability, abilityNum, aim);
    }

    /// <summary>The next blow that a hero strikes on its own gives way to what its player has pressed.</summary>
    private static bool IsAskedForMore(Frame frame, Character* character)
    {
        if (character->AICharacterStatus.IsAI || character->CharacterData is not HeroData)
            return false;
        var input = frame.GetPlayerInput(character->CharacterStatus.RuntimeIndex);
        return IsFresh(input->Ability1) && CanUseAbility(character, 1) || IsFresh(input->Ability2) && CanUseAbility(character, 2);

        // A press that is repeated comes in every other tick.
        static bool IsFresh(Button button) => button._frameDown > 0 && button._frameDown >= button._frameCurrent - 1;
    }

    private void UpdateCharacters(Frame frame)
    {
        var characters = frame.GetAllCharacters();
        while (characters.Next())
        {
            var character = characters.Current;
            if (character->CharacterStatus.IsDead)
                continue;

            if (!character->AICharacterStatus.IsAI && character->CharacterData is HeroData hero)
                HandleHeroAbilities(frame, character, hero);

            character->AbilityStatus.BasicAbilityCooldownTimer -= frame.DeltaTime;
            for (var i = 0; i < CharacterAbilityStatus.SpecialAbilityCooldownTimersSize; i++)
                character->AbilityStatus.SpecialAbilityCooldownTimers[i] -= frame.DeltaTime;
            HandleAbilityLockoutTimer(frame, character);
        }
    }

    private void HandleHeroAbilities(Frame frame, Character* character, HeroData hero)
    {
        var input = frame.GetPlayerInput(character->CharacterStatus.RuntimeIndex);
        if (input->TargetPrefsInput.ChangedTargetingMode.WasPressed)
            ApplyTargetingPreferences(frame, character, &input->TargetPrefsInput);

        if (input->Ability2.WasPressed)
            UseSpecialAbility(frame, character, hero, 2, input->AbilityAim);
        else if (input->Ability1.WasPressed)
            UseSpecialAbility(frame, character, hero, 1, input->AbilityAim);
        else if (input->Ability0.WasPressed && hero.BasicAbility.Instance is { } basic)
            Attack(frame, character, basic, input->AbilityAim);
        GoOnFighting(frame, character);
    }

    /// <summary>The hero sets out at once, and strikes as soon as it may.</summary>
    private void Attack(Frame frame, Character* character, AbilityData basic, FPVector2 aim)
    {
        character->IsAutoAttacking = true;
        Reconsider(frame, character);
        if (CanUseAbility(character, 0))
            UseAbility(frame, character, basic, 0, aim);
        else
            TakeOn(frame, character, basic, 0);
    }

    private void UseSpecialAbility(Frame frame, Character* character, HeroData hero, int abilityNum, FPVector2 aim)
    {
        if (hero.SpecialAbilities.Length < abilityNum || hero.SpecialAbilities[abilityNum - 1].Instance is not { } special)
            return;
        if (!special.Skillshot && CanUseAbility(character, abilityNum))
            Reconsider(frame, character);
        UseAbility(frame, character, special, abilityNum, aim);
    }

    private static void ApplyTargetingPreferences(Frame frame, Character* character, UpdateTargetPrefsInput* wish)
    {
        var targeting = &character->CharacterTargeting;
        var hasChangedItsMind = targeting->InputTargetType != wish->TargetType;
        targeting->TargetingPriority = wish->TargetPriority;
        targeting->InputTargetType = wish->TargetType;
        targeting->PetTargetType = wish->PetTargetType;
        targeting->TargetType = wish->TargetType switch
        {
            InputTargetType.Hero => CharacterType.Hero,
            InputTargetType.Structure => CharacterType.Objective,
            _ => targeting->TargetType,
        };

        for (var i = 0; i < Character.PetsSize; i++)
        {
            var pet = frame.GetCharacter(character->Pets[i]);
            if (pet != null)
                pet->CharacterTargeting.TargetType = wish->PetTargetType;
        }
        if (hasChangedItsMind && character->IsAutoAttacking)
            Reconsider(frame, character, Around(character));
    }

    /// <summary>Counts the lock-out down; one that belongs to a fatality lasts until that has ended.</summary>
    private static void HandleAbilityLockoutTimer(Frame frame, Character* character)
    {
        var status = &character->AbilityStatus;
        if (!status->AbilityUseLocked)
            return;
        status->AbilityUseLockedTimer -= frame.DeltaTime;
        if (status->AbilityUseLockedTimer <= 0 && !FatalitySystem.IsPlaying(frame, character->EntityRef))
            status->AbilityUseLocked = false;
    }
}
