using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Counts what everybody did in the match, and rewards kills and those who helped.</summary>
public sealed unsafe class StatTrackingSystem
    : SystemBase, ISignalOnCharacterDeath, ISignalOnCharacterDamaged, ISignalOnCampCaptured
{
    public override void Update(Frame frame)
    {
    }

    public void OnCharacterDamaged(
        Frame frame, EntityRefCharacter characterRef, EntityRefCharacter source, FP actualDamage, AssetRefAbilityData abilityRef)
    {
        var victim = frame.GetCharacter(characterRef);
        var dealer = frame.GetCharacter(source);
        if (victim != null && actualDamage > 0)
            victim->CharacterStatus.Stats.DamageTaken += actualDamage;
        if (victim == null || dealer == null)
            return;
        if (actualDamage < 0)
            dealer->CharacterStatus.Stats.HealingDone -= actualDamage;
        if (actualDamage <= 0)
            return;

        dealer->CharacterStatus.Stats.DamageDone += actualDamage;
        if (dealer->CharacterData.Type() == CharacterType.Hero || dealer->CharacterData.SubType() == CharacterSubType.PetMob)
            TrackAssist(frame, victim, Awardee(frame, dealer));
    }

    public void OnCharacterDeath(Frame frame, EntityRefCharacter characterRef, EntityRefCharacter killerRef)
    {
        var killed = frame.GetCharacter(characterRef);
        // Damage over time that no character has caused names the victim itself as its source, which must not count as a kill.
        var killer = killerRef == characterRef ? null : frame.GetCharacter(killerRef);
        if (killed == null)
            return;
        if (killer != null)
            killer = Awardee(frame, killer);
        var isHealthPot = killed->CharacterData.SubType() == CharacterSubType.HealthPot;
        if (killer != null && killed->CharacterData.Type() == CharacterType.Hero)
            killer->CharacterStatus.Stats.Kills++;
        if (killer != null && killed->CharacterData.Type() == CharacterType.Objective && !isHealthPot)
            killer->CharacterStatus.Stats.ObjectivesDestroyed++;
        killed->CharacterStatus.Stats.Deaths++;
        if (isHealthPot)
            return;

        var (award, shared) = Awards(frame.Rules.UpgradeStats, killed->CharacterData.Type());
        var isShared = AwardAssists(frame, killed, killer != null ? killer->EntityRef : killerRef, shared);
        if (killer != null)
            Grant(frame, killer, isShared ? award - shared : award);
    }

    public void OnCampCaptured(Frame frame, EntityRefCamp campRef, EntityRefCharacter killerRef)
    {
        var killer = frame.GetCharacter(killerRef);
        if (killer != null)
            killer->CharacterStatus.Stats.CampsDefeated++;
    }

    /// <summary>Remembers who hurt the victim, and when. A seventh hero isn't remembered.</summary>
    private static void TrackAssist(Frame frame, Character* victim, Character* damager)
    {
        if (damager == null)
            return;
        Span<AssistHelperHero> heroes = victim->CharacterStatus.Stats.AssistHelper.Hero;
        var entry = -1;
        for (var i = 0; i < heroes.Length; i++)
        {
            if (!heroes[i].Entity.IsNull && heroes[i].Entity.Ref == damager->EntityRef)
            {
                entry = i;
                break;
            }
            if (entry < 0 && heroes[i].Entity.IsNull)
                entry = i;
        }
        if (entry >= 0)
            heroes[entry] = new() { HeroDamageHappenTime = frame.Global->GameController.GameTimer, Entity = damager->EntityRef };
    }

    /// <summary>Rewards the heroes who hurt the victim lately, except the killer. True when there were any.</summary>
    private static bool AwardAssists(Frame frame, Character* killed, EntityRef killerRef, FP shared)
    {
        var any = false;
        foreach (var hero in killed->CharacterStatus.Stats.AssistHelper.Hero)
        {
            if (hero.Entity.IsNull || hero.Entity.Ref == killerRef)
                continue;
            if (frame.Global->GameController.GameTimer - hero.HeroDamageHappenTime >= frame.Rules.AssistTimeout)
                continue;
            var assister = frame.GetCharacter(hero.Entity);
            if (assister == null)
                continue;
            any = true;
            Grant(frame, assister, shared);
            if (killed->CharacterData.Type() != CharacterType.Hero)
                continue;
            assister->CharacterStatus.Stats.Assists++;
            frame.Events.OnCharacterAssist(assister->EntityRef, killed->EntityRef);
        }
        return any;
    }

    private static (FP Award, FP Shared) Awards(in UpgradeStats stats, CharacterType killed) => killed switch
    {
        CharacterType.Hero => (stats.KilledHeroAwardPoints, stats.KilledHeroSharedAwardPoints),
        CharacterType.Objective => (stats.KilledObjectiveAwardPoints, stats.KilledObjectiveSharedAwardPoints),
        _ => (stats.KilledCampMobAwardPoints, stats.KilledCampMobSharedAwardPoints),
    };

    private static void Grant(Frame frame, Character* character, FP points)
    {
        var awardee = Awardee(frame, character);
        if (awardee != null)
            frame.Signals.OnGrantUpgradePoints(awardee->EntityRef, points);
    }

    /// <summary>Who is rewarded for what a character does: a pet's hero, or the character itself.</summary>
    private static Character* Awardee(Frame frame, Character* character) =>
        character->CharacterData.SubType() == CharacterSubType.PetMob ? frame.GetCharacter(character->Owner) : character;
}
