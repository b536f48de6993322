using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Decides which team sees what: characters, camps and live abilities.</summary>
public sealed unsafe class VisionSystem : SystemBase, ISignalForceAbilityVisionCheck
{
    public override void Update(Frame frame)
    {
        if (frame.Global->GameController.State != GameState.Running)
            return;
        var looksAround = IsTimeToLook(frame);
        var characters = frame.GetAllCharacters();
        while (characters.Next())
        {
            ref var revealTimer = ref characters.Current->VisionStatus.RevealTimer;
            revealTimer = FPMath.Max(revealTimer - frame.DeltaTime, FP.Zero);
            if (OutlivesDeath(frame, characters.Current) && looksAround)
                UpdateCharacter(frame, characters.Current);
        }
        if (!looksAround)
            return;

        var camps = frame.GetAllCamps();
        while (camps.Next())
            UpdateCampVisibility(frame, camps.Current);
        var abilities = frame.GetAllAbilities();
        while (abilities.Next())
            AbilityVisionCheck(frame, abilities.Current);
    }

    public void ForceAbilityVisionCheck(Frame frame, EntityRefAbility abilityRef)
    {
        var ability = frame.GetAbility(abilityRef);
        if (ability != null)
            AbilityVisionCheck(frame, ability);
    }

    /// <summary>Sight checks are expensive, so they run only every few ticks.</summary>
    private static bool IsTimeToLook(Frame frame)
    {
        ref var timer = ref frame.Global->GameController.VisionUpdateTimer;
        if (timer > 0)
        {
            timer -= frame.DeltaTime;
            return false;
        }
        timer = frame.Rules.VisionUpdateRate;
        return true;
    }

    /// <summary>The dead see and are seen for a while, then vanish. False for those who have vanished.</summary>
    private static bool OutlivesDeath(Frame frame, Character* character)
    {
        if (!character->CharacterStatus.IsDead)
            return true;
        ref var vision = ref character->VisionStatus;
        if (vision.VisionAfterDeathTimer <= 0)
        {
            (vision.VisibleToNoneTeam, vision.VisibleToBlueTeam, vision.VisibleToRedTeam) = (false, false, false);
            return false;
        }
        vision.VisionAfterDeathTimer -= frame.DeltaTime;
        return true;
    }

    private static void UpdateCharacter(Frame frame, Character* character)
    {
        ref var vision = ref character->VisionStatus;
        vision.InBrush = BrushCheck(frame, character->Transform2D.Position);
        if (!vision.InBrush)
            vision.RevealTimer = 0;

        var team = character->CharacterStatus.Team;
        vision.VisibleToNoneTeam = team == Team.None || CharacterVisibleToTeam(frame, character, Team.None);
        vision.VisibleToBlueTeam = team == Team.Blue || CharacterVisibleToTeam(frame, character, Team.Blue);
        vision.VisibleToRedTeam = team == Team.Red || CharacterVisibleToTeam(frame, character, Team.Red);

        if (character->CharacterData is HeroData { HasNearSense: true })
            vision.NearSenseTingling = NearSense(frame, character);
    }

    private static bool BrushCheck(Frame frame, FPVector2 position)
    {
        foreach (ref readonly var zone in frame.Layout.Brush.AsSpan())
            if (zone.Contains(position))
                return true;
        return false;
    }

    /// <summary>Whether an enemy hero is close, seen or not.</summary>
    private static bool NearSense(Frame frame, Character* hero)
    {
        var enemy = hero->CharacterStatus.Team.Opponent();
        var characters = frame.GetAllCharacters();
        while (characters.Next())
        {
            var other = characters.Current;
            if (other->CharacterStatus.Team == enemy
                && !other->CharacterStatus.IsDead
                && other->CharacterData.Type() == CharacterType.Hero
                && FPVector2.Distance(other->Transform2D.Position, hero->Transform2D.Position) < frame.Rules.NearSenseRange)
                return true;
        }
        return false;
    }

    private static bool CharacterVisibleToTeam(Frame frame, Character* target, Team team)
    {
        var observers = frame.GetAllCharacters();
        while (observers.Next())
        {
            var observer = observers.Current;
            if (observer->CharacterStatus.Team == team
                && IsWatching(observer)
                && TargetingHelper.CharacterCanSeeTarget(frame, observer, target, ViewRange(observer), targetingCheck: false))
                return true;
        }
        var camps = frame.GetAllCamps();
        while (camps.Next())
        {
            var camp = camps.Current;
            if (camp->CampStatus.Team == team && TargetingHelper.CampCanSeeTarget(frame, camp, target, ViewRange(camp)))
                return true;
        }
        return false;
    }

    private static bool AbilityVisibleToTeam(Frame frame, Ability* target, Team team)
    {
        var observers = frame.GetAllCharacters();
        while (observers.Next())
        {
            var observer = observers.Current;
            if (observer->CharacterStatus.Team == team
                && IsWatching(observer)
                && TargetingHelper.CharacterCanSeeAbility(frame, observer, target, ViewRange(observer)))
                return true;
        }
        var camps = frame.GetAllCamps();
        while (camps.Next())
        {
            var camp = camps.Current;
            if (camp->CampStatus.Team == team && TargetingHelper.CampCanSeeAbility(frame, camp, target, ViewRange(camp)))
                return true;
        }
        return false;
    }

    /// <summary>
    /// Projectiles and areas are visible to their user's team and to teams that have them in sight, and those of
    /// killstreaks to everybody. Melee attacks, charges and jumps need no check: they are visible with their user.
    /// </summary>
    private static void AbilityVisionCheck(Frame frame, Ability* ability)
    {
        if (ability->AbilityData.Type() is AbilityType.Melee or AbilityType.Movement)
            return;
        ref var seen = ref ability->AbilityResources;
        if (ability->Sender.IsType(EntityTypes.Killstreak))
        {
            (seen.VisibleToNoneTeam, seen.VisibleToBlueTeam, seen.VisibleToRedTeam) = (true, true, true);
            return;
        }
        var sender = frame.GetCharacter(ability->Sender);
        if (sender == null)
            return;
        var team = sender->CharacterStatus.Team;
        seen.VisibleToNoneTeam = team == Team.None || AbilityVisibleToTeam(frame, ability, Team.None);
        seen.VisibleToBlueTeam = team == Team.Blue || AbilityVisibleToTeam(frame, ability, Team.Blue);
        seen.VisibleToRedTeam = team == Team.Red || AbilityVisibleToTeam(frame, ability, Team.Red);
    }

    private static void UpdateCampVisibility(Frame frame, Camp* camp)
    {
        var flags = FlagOf(camp->CampStatus.Team);
        var observers = frame.GetAllCharacters();
        while (observers.Next())
        {
            var observer = observers.Current;
            var flag = FlagOf(observer->CharacterStatus.Team);
            if ((flags & flag) != 0 || !IsWatching(observer))
                continue;
            var range = ViewRange(observer);
            var position = observer->Transform2D.Position;
            if (FPVector2.DistanceSquared(position, camp->Transform2D.Position) <= range * range
                && TargetingHelper.HasLineOfSight(frame, position, camp->Transform2D.Position))
                flags |= flag;
        }
        camp->CampStatus.visionFlag = flags;
    }

    private static bool IsWatching(Character* observer) =>
        !observer->CharacterStatus.IsDead || observer->VisionStatus.VisionAfterDeathTimer > 0;

    private static FP ViewRange(Character* observer) => observer->CharacterData.GetStatsForLevel(observer).ViewRange;

    private static FP ViewRange(Camp* camp) => camp->CampData.GetStatsForLevel(camp).mobsMaxDistance;

    private static VisionFlags FlagOf(Team team) => team switch
    {
        Team.None => VisionFlags.Neutral,
        Team.Blue => VisionFlags.Blue,
        Team.Red => VisionFlags.Red,
        _ => VisionFlags.None,
    };
}
