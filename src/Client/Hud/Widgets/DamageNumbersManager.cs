using Thornmaw.Engine;
using Thornmaw.Lockstep;

namespace Thornmaw.Client;

/// <summary>Shows the numbers that fly off whoever is hurt or healed by, or is, the local hero.</summary>
public sealed class DamageNumbersManager : Behaviour
{
    public static DamageNumbersManager? Instance { get; private set; }

    public void LocalPlayerTookDamage(FP amount, CharacterView view) { }
    public void LocalPlayerGotHealed(FP amount, CharacterView view) { }
    public void LocalPlayerDidDamage(FP amount, CharacterView view) { }
    public void LocalPlayerDidHealing(FP amount, CharacterView view) { }

    protected override void OnCreated() => Instance = this;
}
