using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Tells what happens elsewhere in the arena: boosts, killstreaks, shields, gates and the nexus.</summary>
public sealed unsafe class AlertFeed : Behaviour
{
    public AlertFeedLine FeedLinePrefab = null!;

    /// <summary>Seconds that a line stays.</summary>
    public float alertDuration = 10;

    /// <summary>The oldest lines give way beyond this, so that the feed never grows over the fight.</summary>
    public int maxLines = 4;

    private readonly List<AlertFeedLine> lines = [];

    /// <summary>Shows a message at the top. If its line is there already, it moves up and its time starts again.</summary>
    public void SendAlert(string message, bool isGood)
    {
        if (PlayerAFKUI.IsCatchingUp)
            return;
        lines.RemoveAll(static line => !line.IsActive);
        var line = lines.Find(shown => shown.Message == message && shown.IsTeamMessage == isGood) ?? PoolController.SpawnInstance(FeedLinePrefab, Transform);
        line.Transform.SiblingIndex = 0;
        line.SetupMessage(message, isGood, alertDuration);
        PoolController.Activate(line);
        lines.Remove(line);
        lines.Add(line);
        if (lines.Count > maxLines)
            PoolController.DespawnInstance(lines[0]);
    }

    protected override void OnEnabled()
    {
        this.Listen<EventOnCampBoostGranted>(CampBoostGranted);
        this.Listen<EventKillstreakSpawnedEvent>(KillstreakUsed);
        this.Listen<EventOnShieldGenDestroyed>(happened =>
            Report(happened.Team, "YOUR SHIELDS ARE DESTROYED", "BASE SHIELDS DESTROYED", "ENEMY SHIELDS DESTROYED"));
        this.Listen<EventOnGateDestroyed>(happened => Report(happened.Team, "YOUR GATE IS DESTROYED", "BASE GATE DESTROYED", "ENEMY GATE DESTROYED"));
        this.Listen<EventOnNexusAttacked>(happened => Report(happened.Team, "Your base is under attack!", "BASE UNDER ATTACK", "ATTACKING ENEMY BASE!"));
    }

    /// <summary>A base is named by the colour that it wears on this screen, where the enemy's is always red.</summary>
    private void Report(Team owner, string ofOwnBase, string afterColor, string ofNobodysBase)
    {
        if (owner == ViewHelper.localTeam)
            SendAlert(ofOwnBase, false);
        else if (owner is Team.Blue or Team.Red)
            SendAlert($"{(owner == ViewHelper.FriendlyTeam ? "BLUE" : "RED")} {afterColor}", true);
        else
            SendAlert(ofNobodysBase, true);
    }

    private void KillstreakUsed(EventKillstreakSpawnedEvent spawned)
    {
        var frame = LockstepGame.Frame!;
        var owner = frame.GetCharacter(spawned.owner);
        var killstreak = frame.GetKillstreak(spawned.killstreak);
        if (owner != null && killstreak != null && Looks.Of<KillstreakDataAsset>(killstreak->killstreakBehaviour) is { } look)
            SendAlert($"{PlayerNames.Of(owner)} used {look.displayName}", owner->CharacterStatus.Team == ViewHelper.localTeam);
    }

    private void CampBoostGranted(EventOnCampBoostGranted granted)
    {
        var captor = LockstepGame.Frame!.GetCharacter(granted.target);
        if (captor == null)
            return;
        var boost = granted.boostData;
        var isOwnHero = LockstepGame.IsLocalPlayer(captor->Player);
        var isOwnTeam = captor->CharacterStatus.Team == ViewHelper.localTeam;
        if (!boost.broadcastBoost && !(isOwnTeam && (isOwnHero || boost.affectEntireTeam)))
            return;
        var subject = boost.affectEntireTeam ? TeamSubject(captor->CharacterStatus.Team)
            : !captor->Player.IsValid ? captor->CharacterData.GetStatsForLevel(0).Title
            : isOwnHero ? "You have"
            : $"{PlayerNames.Of(captor)} has";
        var creature = boost.boostReference.Instance?.GetStatsForLevel(0).Title;
        var message = boost.boostType switch
        {
            CampBoostType.AttackBoost when isOwnHero => $"{subject} gained damage!",
            CampBoostType.SpawnPetBoost => $"{(isOwnHero ? "You" : subject)} gained a pet {creature}!",
            CampBoostType.SpawnMineBoost => $"{subject} deployed mines!",
            CampBoostType.HealthBoost => boost.duration <= FP.FromRaw(1) ? $"{subject} been healed!" : $"{subject} gained healing!",
            CampBoostType.SpeedBoost => $"{subject} gained speed!",
            CampBoostType.TameCampBoost => $"{subject} tamed a {creature}!",
            _ => null,
        };
        if (message != null)
            SendAlert(message, isOwnTeam);
    }

    private static string TeamSubject(Team team) => team == ViewHelper.localTeam ? "Your team has" : "The enemy team has";
}
