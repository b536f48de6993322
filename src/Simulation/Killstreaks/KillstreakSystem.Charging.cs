using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

// Turns what happens in the match into charge.
public sealed unsafe partial class KillstreakSystem
{
    /// <summary>Damage and healing charge whoever deals and whoever takes them. What no ability did charges nobody.</summary>
    public void OnCharacterDamaged(
        Frame frame, EntityRefCharacter targetRef, EntityRefCharacter senderRef, FP actualDamage, AssetRefAbilityData abilityRef)
    {
        if (targetRef == senderRef || abilityRef.Asset == null)
            return;
        var damage = FPMath.Max(actualDamage, 0);
        var healing = FPMath.Max(-actualDamage, 0);
        DistributeCharges(
            frame, frame.GetCharacter(senderRef), frame.GetCharacter(targetRef),
            new() { damageDealt = damage, healingDealt = healing },
            new() { damageTaken = damage, healingTaken = healing });
    }

    /// <summary>Only the deaths of characters that the AI plays are worth anything.</summary>
    public void OnCharacterDeath(Frame frame, EntityRefCharacter characterRef, EntityRefCharacter killerRef)
    {
        var killed = frame.GetCharacter(characterRef);
        if (killed == null)
            return;
        if (killed->AICharacterStatus.IsAI)
        {
            ChargeAssists(frame, killed, killerRef);
            OnChargeKillstreak(frame, FindOwnKillstreak(frame, killerRef), new() { killsAdded = 1, campsAdded = 1 });
        }
        DistributeCharges(frame, killed, frame.GetCharacter(killerRef), default, default);
    }

    public void OnCampCaptured(Frame frame, EntityRefCamp campRef, EntityRefCharacter killerRef)
    {
        var camp = frame.GetCamp(campRef);
        if (camp != null && camp->CampData.Type() != CharacterSubType.HealthPot)
            OnChargeKillstreak(frame, FindOwnKillstreak(frame, killerRef), new() { campsAdded = 1 });
    }

    /// <summary>Charges sender and target. Every other killstreak announces its meter too, so that no client misses a change.</summary>
    private static void DistributeCharges(
        Frame frame, Character* sender, Character* target, in KillstreakChargeData forSender, in KillstreakChargeData forTarget)
    {
        if (sender == null)
            return;
        var killstreaks = frame.GetAllKillstreaks();
        while (killstreaks.Next())
        {
            var owner = frame.GetCharacter(killstreaks.Current->owner);
            if (owner != null)
                OnChargeKillstreak(frame, killstreaks.Current, owner == sender ? forSender : owner == target ? forTarget : default);
        }
    }

    private static void OnChargeKillstreak(Frame frame, Killstreak* killstreak, in KillstreakChargeData charge)
    {
        if (killstreak != null)
            killstreak->killstreakBehaviour.ChargeKillstreak(frame, killstreak, charge);
    }

    private static Killstreak* FindOwnKillstreak(Frame frame, EntityRefCharacter owner) =>
        ReferenceMapHelper.TryGetPlayerKillstreak(frame, (EntityRef)owner, out var killstreak) ? killstreak : null;

    private static void ChargeAssists(Frame frame, Character* killed, EntityRefCharacter killer)
    {
        var charge = new KillstreakChargeData { assistsAdded = AwardAssists(frame, killed, killer) > 0 ? 1 : 0 };
        foreach (ref var entry in killed->CharacterStatus.Stats.AssistHelper.Hero)
        {
            var helper = frame.GetCharacter(entry.Entity.Ref);
            if (helper != null)
                OnChargeKillstreak(frame, FindOwnKillstreak(frame, helper->EntityRef), charge);
        }
    }

    /// <summary>What a share in a death is worth: nothing when nobody but the killer has struck the victim lately.</summary>
    private static FP AwardAssists(Frame frame, Character* killed, EntityRefCharacter killer)
    {
        FP value = 0;
        if (killed->CharacterData.SubType() != CharacterSubType.HealthPot)
        {
            foreach (ref var entry in killed->CharacterStatus.Stats.AssistHelper.Hero)
            {
                if (!entry.Entity.IsNull
                    && entry.Entity.Ref != (EntityRef)killer
                    && frame.Global->GameController.GameTimer - entry.HeroDamageHappenTime < frame.Rules.AssistTimeout)
                    value = SharedAward(frame.Rules.UpgradeStats, killed->CharacterData.Type());
            }
        }
        if (SimulationLog.OnInfo != null)
            SimulationLog.Info($"Asssist Killstreak: {value}");
        return value;
    }

    private static FP SharedAward(in UpgradeStats stats, CharacterType killed) => killed switch
    {
        CharacterType.Hero => stats.KilledHeroSharedAwardPoints,
        CharacterType.NonHero => stats.KilledCampMobSharedAwardPoints,
        _ => stats.KilledObjectiveSharedAwardPoints,
    };
}
