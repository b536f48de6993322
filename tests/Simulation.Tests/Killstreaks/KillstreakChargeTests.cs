using Xunit;

namespace Thornmaw.Simulation.Tests.Killstreaks;

public sealed unsafe class KillstreakChargeTests
{
    /// <summary>Deeds, with what they add to the owner's meter: 1 for a kill, 10 for a camp, 100 for an assist, 1000 and more for each
    /// point of health.</summary>
    public static TheoryData<string, int> Deeds => new()
    {
        { "hurt an enemy", 5 * 1_000 },
        { "hurt an enemy without an ability", 0 },
        { "hurt itself", 0 },
        { "is hurt", 5 * 2_000 },
        { "heal an ally", 5 * 4_000 },
        { "kill a bot", 11 },
        { "kill a human", 0 },
        { "let a pet kill a bot", 0 },
        { "be named by a pet", 11 },
        { "be named by an ability", 11 },
        { "help to kill a bot", 100 },
        { "help long before", 0 },
        { "take a camp", 10 },
        { "take a health camp", 0 },
    };

    [Theory]
    [MemberData(nameof(Deeds))]
    public void DeedsChargeByTheirWeights(string deed, int expected)
    {
        var arena = new KillstreakArena(new SatCannonKillStreak());
        arena.Data.requirement = 1_000_000;
        arena.Data.incrementWeights = new()
        {
            killsWeight = 1,
            campsWeight = 10,
            assistsWeight = 100,
            damageDealtWeight = 1_000,
            damageTakenWeight = 2_000,
            healingDealtWeight = 4_000,
        };
        arena.Match.Rules.UpgradeStats.KilledHeroSharedAwardPoints = 1;
        var frame = arena.Frame;
        var (owner, ally, enemy) = (Reference(KillstreakArena.Owner), Reference(KillstreakArena.Ally), Reference(KillstreakArena.Enemy));
        var victim = arena.Match.HeroOf(KillstreakArena.Enemy);
        switch (deed)
        {
            case "hurt an enemy":
                frame.Signals.OnCharacterDamaged(enemy, owner, 5, arena.Projectile);
                break;
            case "hurt an enemy without an ability":
                frame.Signals.OnCharacterDamaged(enemy, owner, 5, default);
                break;
            case "hurt itself":
                frame.Signals.OnCharacterDamaged(owner, owner, 5, arena.Projectile);
                break;
            case "is hurt":
                frame.Signals.OnCharacterDamaged(owner, enemy, 5, arena.Projectile);
                break;
            case "heal an ally":
                frame.Signals.OnCharacterDamaged(ally, owner, -5, arena.Projectile);
                break;
            case "kill a bot":
                victim->AICharacterStatus.IsAI = true;
                frame.Signals.OnCharacterDeath(enemy, owner);
                break;
            case "let a pet kill a bot":
                victim->AICharacterStatus.IsAI = true;
                frame.Signals.OnCharacterDeath(enemy, CreatePet());
                break;
            case "be named by a pet":
                KillstreakSystem.OnChargeKillstreak(frame, CreatePet(), new() { killsAdded = 1, campsAdded = 1 });
                break;
            case "be named by an ability":
                var ability = frame.CreateAbility();
                ability->Sender = owner;
                KillstreakSystem.OnChargeKillstreak(frame, ability->EntityRef, new() { killsAdded = 1, campsAdded = 1 });
                break;
            case "kill a human":
                frame.Signals.OnCharacterDeath(enemy, owner);
                break;
            case "help to kill a bot":
            case "help long before":
                victim->AICharacterStatus.IsAI = true;
                victim->CharacterStatus.Stats.AssistHelper.Hero[0] = new()
                {
                    Entity = owner,
                    HeroDamageHappenTime = deed == "help long before" ? -arena.Match.Rules.AssistTimeout : 0,
                };
                frame.Signals.OnCharacterDeath(enemy, ally);
                break;
            default:
                var data = deed == "take a camp" ? arena.MobCamp : arena.HealthCamp;
                data.CaptureCamp(frame, data.CreateCamp(frame, default(CampPoint)), arena.Match.HeroOf(KillstreakArena.Owner));
                break;
        }
        Assert.Equal(expected, arena.Of(KillstreakArena.Owner)->killstreakState.chargeMeter);

        EntityRef Reference(int seat) => arena.Match.HeroOf(seat)->EntityRef;

        EntityRef CreatePet()
        {
            var pet = arena.Pet.CreateCharacter(frame, Team.Blue);
            pet->Owner.Ref = owner;
            return pet->EntityRef;
        }
    }

    [Fact]
    public void TheMeterStopsAtTheRequirementAndStaysEmptyDuringACall()
    {
        var arena = new KillstreakArena(new SatCannonKillStreak { duration = 1 });
        var killstreak = arena.Of(KillstreakArena.Owner);
        arena.Charge(KillstreakArena.Owner, KillstreakArena.Enemy);
        Assert.Equal(100, killstreak->killstreakState.chargeMeter);
        Assert.Contains(arena.Match.Raised<EventKillstreakChargeEvent>(), told => told.chargeData is { isCharged: true, normalizedMeterValue.RawValue: 65536 });

        arena.Call(KillstreakArena.Owner, new(30, 30));
        arena.Charge(KillstreakArena.Owner, KillstreakArena.Enemy);
        Assert.Equal(0, killstreak->killstreakState.chargeMeter);
    }
}
