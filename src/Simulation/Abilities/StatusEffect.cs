using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>An effect that an ability leaves on whom it hits.</summary>
public unsafe struct StatusEffect
{
    public PassiveType Type;
    public FP Duration;
    public FP Value;

    /// <summary>Set: for characters of the sender's team. Clear: for everybody else.</summary>
    public bool IsFriendly;

    /// <summary>Without a duration, the effect works at once. Otherwise it replaces the running effect of its kind.</summary>
    public readonly void ApplyTo(Frame frame, Character* character, EntityRef sender, AbilityData ability)
    {
        var status = &character->CharacterStatus;
        var data = character->CharacterData;
        switch (Type)
        {
            case PassiveType.Heal when Duration <= 0:
                data.CharacterDamaged(frame, character, sender, -Value, ability, ignoreArmor: false);
                break;
            case PassiveType.Heal:
                status->HealthStatusEffect = Running(-Value, sender, ability);
                break;
            case PassiveType.DOT when Duration <= 0:
                data.CharacterDamaged(frame, character, sender, Value, ability, ignoreArmor: false);
                break;
            case PassiveType.DOT:
                // Armour counts once against the whole amount; against each small tick it would stop nearly all of it.
                var total = data.Type() == CharacterType.Hero ? data.GetDamageAfterArmor(frame, character, Value) : Value;
                status->HealthStatusEffect = Running(total, sender, ability);
                break;
            case PassiveType.SpeedMultiplier:
                status->MovementStatusEffect = Running(Value, sender, ability);
                break;
        }
    }

    private readonly CharacterStatusEffect Running(FP value, EntityRef sender, AbilityData ability) =>
        new() { Value = value, Duration = Duration, Sender = sender, Ability = ability };
}
