using System.Runtime.InteropServices;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A running change of a character's attack, health or speed.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct CharacterStatusEffect
{
    public FP Value;

    /// <summary>Seconds left.</summary>
    public FP Duration;

    public EntityRef Sender;
    public AssetRefAbilityData _Ability;

    public AbilityData? Ability
    {
        readonly get => _Ability.Asset;
        set => _Ability.Asset = value;
    }
}
