using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.AI;

/// <summary>The character's level is above a threshold, which is this test's score.</summary>
public sealed unsafe class IsLevelAboveScore : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) => self->CharacterStatus.Stats.Level > score;
}

/// <summary>The character's health is above a percentage, which is this test's score.</summary>
public sealed unsafe class IsHealthAboveScore : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) =>
        self->CharacterStatus.Health * 100 > self->CharacterData.MaxHealth(frame, self) * score;
}

/// <summary>Less than half of the health is left.</summary>
public sealed unsafe class IsHealthLow : ScorerBase
{
    private static readonly FP Half = FP.Parse("0.5");

    protected override bool Holds(Frame frame, Character* self) =>
        self->CharacterStatus.Health / self->CharacterData.MaxHealth(frame, self) < Half && Think.Note("Health Is Low");
}

/// <summary>The hero heals in its base, and isn't at full health yet.</summary>
public sealed unsafe class IsMendingAtHome : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) =>
        self->CharacterStatus.InHealZone && self->CharacterStatus.Health < self->CharacterData.MaxHealth(frame, self);
}

/// <summary>The first special ability is learned and off its cooldown.</summary>
public sealed unsafe class IsPrimaryAbilityAvailable : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) => SpecialAbilities.IsReady(self, 0);
}

/// <summary>The second special ability is learned and off its cooldown.</summary>
public sealed unsafe class IsSecondaryAbilityAvailable : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) => SpecialAbilities.IsReady(self, 1);
}

internal static unsafe class SpecialAbilities
{
    public static bool IsReady(Character* self, int special) =>
        !self->AbilityStatus.SpecialAbilityLocked[special] && self->AbilityStatus.SpecialAbilityCooldownTimers[special] <= 0;
}
