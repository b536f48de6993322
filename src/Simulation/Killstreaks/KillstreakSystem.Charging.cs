using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

// Charges the killstreaks by what happens in the match.
public sealed unsafe partial class KillstreakSystem
{
    /// <summary>What one event adds to the killstreaks of the two whom it concerns, and of the others on both teams.</summary>
    public struct KillstreakChargeGroupData
    {
        public Character* sender;
        public Character* target;
        public KillstreakChargeData senderData;
        public KillstreakChargeData senderTeamData;
        public KillstreakChargeData targetData;
        public KillstreakChargeData targetTeamData;
    }

    /// <summary>Damage and healing charge whoever deals them and whoever takes them. Only those of abilities count.</summary>
    public void OnCharacterDamaged(
        Frame frame, EntityRefCharacter targetRef, EntityRefCharacter senderRef, FP actualDamage, AssetRefAbilityData abilityRef)
    {
        if (targetRef == senderRef || abilityRef.Asset == null)
            return;
        var damage = FPMath.Max(actualDamage, 0);
        var healing = FPMath.Max(-actualDamage, 0);
        DistributeCharges(frame, new()
        {
            sender = frame.GetCharacter(senderRef),
            target = frame.GetCharacter(targetRef),
            senderData = new() { damageDealt = damage, healingDealt = healing },
            targetData = new() { damageTaken = damage, healingTaken = healing },
        });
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
            ChargeOwnKillstreak(frame, killerRef, new() { killsAdded = 1, campsAdded = 1 });
        }
        DistributeCharges(frame, new() { sender = killed, target = frame.GetCharacter(killerRef) });
    }

    public void OnCampCaptured(Frame frame, EntityRefCamp campRef, EntityRefCharacter killerRef)
    {
        var camp = frame.GetCamp(campRef);
        if (camp != null && camp->CampData.Type() != CharacterSubType.HealthPot)
            ChargeOwnKillstreak(frame, killerRef, new() { campsAdded = 1 });
    }

    /// <summary>Gives every killstreak its part, if any. All announce their meters, so that no client misses a change.</summary>
    public static void DistributeCharges(Frame frame, in KillstreakChargeGroupData groupData)
    {
        if (groupData.sender == null)
            return;
        var killstreaks = frame.GetAllKillstreaks();
        while (killstreaks.Next())
        {
            var owner = frame.GetCharacter(killstreaks.Current->owner);
            if (owner != null)
                OnChargeKillstreak(frame, owner->EntityRef, PartOf(owner, groupData));
        }
    }

    /// <summary>Charges the killstreak that stands behind a character, a pet, an ability or a killstreak's own projectile.</summary>
    public static void OnChargeKillstreak(Frame frame, EntityRef owner, in KillstreakChargeData chargeData)
    {
        if (owner.IsType(EntityTypes.Ability))
        {
            var ability = frame.GetAbility(owner);
            owner = ability == null ? EntityRef.None : ability->Sender;
        }
        var killstreak = frame.GetKillstreak(owner);
        var character = frame.GetCharacter(owner);
        if (character != null)
            ReferenceMapHelper.TryGetPlayerKillstreak(frame, character->CharacterData is PetMobData ? character->Owner.Ref : owner, out killstreak);
        if (killstreak != null)
            killstreak->killstreakBehaviour.ChargeKillstreak(frame, killstreak, chargeData);
    }

    private static KillstreakChargeData PartOf(Character* owner, in KillstreakChargeGroupData group)
    {
        if (owner == group.sender)
            return group.senderData;
        if (owner == group.target)
            return group.targetData;
        return owner->CharacterStatus.Team == group.sender->CharacterStatus.Team ? group.senderTeamData : group.targetTeamData;
    }

    /// <summary>Charges the character's own killstreak only: what a pet does isn't credited to its hero here.</summary>
    private static void ChargeOwnKillstreak(Frame frame, EntityRef character, in KillstreakChargeData charge)
    {
        if (frame.GetCharacter(character) != null && ReferenceMapHelper.TryGetPlayerKillstreak(frame, character, out _))
            OnChargeKillstreak(frame, character, charge);
    }

    private static void ChargeAssists(Frame frame, Character* killed, EntityRefCharacter killer)
    {
        var charge = new KillstreakChargeData { assistsAdded = AwardAssists(frame, killed, killer) > 0 ? 1 : 0 };
        foreach (ref var entry in killed->CharacterStatus.Stats.AssistHelper.Hero)
            ChargeOwnKillstreak(frame, entry.Entity.Ref, charge);
    }

    /// <summary>What an assist is worth; 0 when nobody but the killer has hit the victim lately.</summary>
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
