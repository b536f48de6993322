using Thornmaw.Client.DevScenes;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;
using Thornmaw.UI;
using Xunit;
using static Thornmaw.Client.Tests.Hud.StagedEvents;

namespace Thornmaw.Client.Tests.Hud;

/// <summary>What the HUD tells a player and a watcher while the match runs.</summary>
public sealed unsafe class FeedTests : PlayedMatch
{
    private static Frame Match => LockstepGame.Frame!;

    [Fact]
    public void ThreeKillsGiveThreeBannersAndShowOnPortraitsAndScoreboard()
    {
        Open("pyro");
        var victims = ViewHelper.redHeroViews.ToArray();
        foreach (var victim in victims)
            Kill(Match.GetCharacter(victim.EntityRef));
        Frames(10);

        var portraits = Objects.Find<MatchInfoUIManager>()!.redTeamPortraits;
        Assert.All(portraits, portrait => Assert.InRange(int.Parse(portrait.countdownDisplay.GetComponent<Text>()!.Value), 1, 60));
        Assert.Equal(3, portraits.Select(static portrait => ((RectTransform)portrait.Transform).ScreenRect.Center).Distinct().Count());
        Assert.Equal(3, Objects.FindAll<TeamKillsUIHandler>().Single(static side => side.team == Team.Blue).killCounter.CurrentValue);

        var banner = Objects.Find<KillNotificationManager>()!;
        foreach (var (index, victim) in victims.Index())
        {
            var stars = new[] { banner.Star1, banner.Star2, banner.Star3 }.Count(static star => star.SceneObject.ActiveSelf);
            Assert.Equal((victim.Name, index + 1, banner.LocalPlayerKillColor), (banner.killedText.Value, stars, banner.Star1.Color));
            Assert.True(IsSeen(banner.killedText));
            Seconds(2.55f);
        }
        Assert.False(IsSeen(banner.killedText));

        var scoreboard = Objects.Find<ScoreboardManager>()!;
        var own = scoreboard.BlueTeamPlayers.Single(static row => row.view!.isLocalPlayer);
        Tap(Key.Tab);
        Assert.Equal((true, 3), (IsSeen(own.Kills), own.Kills.CurrentValue));
        Devices.Gamepads[0].Connect();
        Tap(GamepadButton.Select);
        Assert.False(IsSeen(own.Kills));
        Devices.PressKey(Key.Tab);
        Seconds(0.5f);
        Assert.True(IsSeen(own.Kills));
        Devices.ReleaseKey(Key.Tab);
        Frames(2);
        Assert.False(IsSeen(own.Kills));

        // The report opens the scoreboard itself, while the key may still be held.
        Devices.PressKey(Key.Tab);
        Seconds(0.5f);
        Match.Global->GameController.State = GameState.Ended;
        Frames(2);
        Devices.ReleaseKey(Key.Tab);
        Frames(2);
        Assert.True(scoreboard.on);
    }

    [Fact]
    public void AKillThatWasForeseenTooEarlyHasOneBannerAndALaterOneItsOwn()
    {
        Open("pyro");
        var (victim, banners) = (ViewHelper.redHeroViews[0].EntityRef, 0);
        Controls.Listen(KillNotificationManager.QueueKillMessage, (_, _, _) => banners++);
        foreach (var (secondsLater, expected) in new[] { (0, 1), (0.2f, 1), (2.5f, 2) })
        {
            Seconds(secondsLater);
            Raise(events => events.OnCharacterDeath(victim, Hero->EntityRef, default));
            Assert.Equal(expected, banners);
        }
    }

    [Fact]
    public void AmongEqualsTheScoreboardCrownsTheFirstAndTheReportEverybody()
    {
        Open("pyro");
        var rows = Objects.Find<ScoreboardManager>()!.BlueTeamPlayers;
        var hud = Objects.Find<BrakkaUIMediator>()!;
        foreach (var row in rows)
            row.Hero->CharacterStatus.Stats = new() { Kills = 3, Deaths = 2, Assists = 4, ObjectivesDestroyed = 2, DamageDone = 1234 + FP.FromRaw(60000) };
        Assert.Equal((1242, 0, true), (PlayerMatchStats.MVPScoreOf(Hero), hud.GetMVPIndex(Team.Blue), SituationReportView.IsPlayerMVP()));
        Assert.Equal([3, 4, 2], SituationReportView.LoadSitRep(out var score));
        Assert.Equal(20, score);

        var mate = Array.FindLastIndex(rows, static row => !row.view!.isLocalPlayer);
        rows[mate].Hero->CharacterStatus.Stats.Assists++;
        Assert.Equal((mate, false), (hud.GetMVPIndex(Team.Blue), SituationReportView.IsPlayerMVP()));
    }

    [Fact]
    public void ADeadPlayerSeesTheWaitInPlaceOfTheControls()
    {
        Open("pyro");
        var hud = Objects.Find<BrakkaUIView>()!;
        Kill(Hero);
        Frames(3);
        Assert.Equal((0, 1), (hud.AliveUI.Alpha, hud.DeadUI.Alpha));
        Until(() => !Hero->CharacterStatus.IsDead);
        Assert.Equal((1, 0, true), (hud.AliveUI.Alpha, hud.DeadUI.Alpha, hud.AliveUI.Interactable));
    }

    [Fact]
    public void AlertsAndTheObjectiveFollowWhatFalls()
    {
        Open("pyro");
        var objective = Objects.Find<ObjectiveMessageView>()!;
        Assert.Equal(objective.ObjectiveMessage[0], objective.objectiveText.Value);

        Raise(events => events.OnShieldGenDestroyed(default, Team.Blue));
        Assert.Equal(objective.ObjectiveMessage[0], objective.objectiveText.Value);
        Raise(events => events.OnShieldGenDestroyed(default, Team.Red));
        Assert.Contains("gate", objective.objectiveText.Value);
        Assert.Equal(3, Objects.FindAll<ClipPlayer>().Count(static marker => marker.Name.StartsWith("Ping") && marker.IsPlaying));

        Raise(events => events.OnShieldGenDestroyed(default, Team.Blue));
        Assert.Equal([("YOUR SHIELDS ARE DESTROYED", false), ("RED BASE SHIELDS DESTROYED", true)], Alerts());
        Raise(events => events.OnGateDestroyed(default, Team.Red));
        Raise(events => events.OnGateDestroyed(default, Team.Blue));
        Raise(events => events.OnNexusAttacked(default, Team.Blue));
        Assert.Contains("nexus", objective.objectiveText.Value);
        Assert.Equal((4, ("Your base is under attack!", false)), (Alerts().Length, Alerts()[0]));
    }

    [Fact]
    public void TheOwnNexusCallsForHelpWhileItIsAttackedAndNoOther()
    {
        Open("pyro");
        var alarm = Objects.Find<NexusAlarm>()!;
        Raise(events => events.OnNexusAttacked(default, Team.Red));
        Assert.Equal((false, false), (alarm.notice.SceneObject.ActiveSelf, alarm.siren.IsPlaying));

        var nexus = Match.GetCharacter(Match.Global->ObjectiveController.BlueNexus.Ref);
        nexus->CharacterStatus.Health /= 2;
        Raise(events => events.OnNexusAttacked(default, Team.Blue));
        Kill(Hero);
        Assert.True(alarm.siren.IsPlaying);
        Seconds(3);
        Assert.True(IsSeen(alarm.health));
        Assert.Equal(0.5f, alarm.health.uiBar.Value, 0.05f);
        Raise(events => events.OnNexusAttacked(default, Team.Blue));
        Assert.False(alarm.siren.IsPlaying, "Each blow sounds the siren.");
        Seconds(5);
        Assert.False(alarm.notice.SceneObject.ActiveSelf);
    }

    [Fact]
    public void AHintWhoseMomentPassedWhileThePlayerWasDeadIsDroppedUntilItIsTrueAgain()
    {
        Open("pyro");
        var hint = new SceneObject("Your team has reached their nexus!", null, active: false);
        var hints = Build<HintQueue>();
        Kill(Hero);
        Hero->CharacterStatus.RespawnTimer = 1000;
        Frames(2);
        hints.Ask(hint);
        Seconds(hints.freshSeconds + 1);
        Revive();
        Assert.False(hint.ActiveSelf);

        hints.Ask(hint);
        Frames(2);
        Assert.True(hint.ActiveSelf);
        Kill(Hero);
        Frames(2);
        Revive();
        Assert.False(hint.ActiveSelf);

        static void Revive()
        {
            Hero->CharacterStatus.RespawnTimer = 0;
            Until(static () => ViewHelper.localPlayerView is { IsDead: false }, 2);
            Frames(2);
        }
    }

    [Fact]
    public void NoHintSendsThePlayerAwayFromTheOwnNexusWhileItCallsForHelp()
    {
        Open("pyro");
        var (shown, waiting) = (new SceneObject("Join in and break theirs!", null, active: false), new SceneObject("Clear a camp!", null, active: false));
        var hints = Build<HintQueue>();
        hints.pauseSeconds = 0;
        hints.Ask(shown);
        Frames(2);
        Assert.True(shown.ActiveSelf);
        Raise(events => events.OnNexusAttacked(default, Team.Blue));
        hints.Ask(waiting);
        Seconds(1);
        Assert.Equal((false, false), (shown.ActiveSelf, waiting.ActiveSelf));
        Seconds(Objects.Find<NexusAlarm>()!.calmAfterSeconds);
        Assert.True(waiting.ActiveSelf);
    }

    [Fact]
    public void WhoComesLateIsNotSentAfterWhatHasFallen()
    {
        MatchContent.Load();
        DirectMatch.Open(BotMatch.Create(7, "broken-canopy", AssetDatabase.Current.Find<HeroData>("pyro")), showsLand: false);
        Until(() => CharacterView.GetLockstepGameState() == GameState.Intro);
        var gate = Match.GetCharacter(Match.Global->ObjectiveController.RedTopGate.Ref);
        gate->CharacterData.CharacterDeath(Match, gate, EntityRef.None, null);
        Match.ReleaseEvents();
        Seconds(1);
        Assert.Contains("nexus", Objects.Find<ObjectiveMessageView>()!.objectiveText.Value);
    }

    [Fact]
    public void BoostsAreToldToThoseWhoMayKnow()
    {
        Open("pyro");
        var (own, mate, enemy) = (ViewHelper.localPlayerView!, ViewHelper.blueHeroViews.First(static hero => !hero.isLocalPlayer), ViewHelper.redHeroViews[0]);
        var pet = new CampBoostData { boostType = CampBoostType.SpawnPetBoost, boostReference = AssetDatabase.Current.Find<CharacterData>("hatchling") };
        (HeroView Captor, CampBoostData Boost, string? Line)[] cases =
        [
            (own, new() { boostType = CampBoostType.SpeedBoost }, "You have gained speed!"),
            (mate, new() { boostType = CampBoostType.SpeedBoost }, null),
            (mate, new() { boostType = CampBoostType.HealthBoost, affectEntireTeam = true }, "Your team has been healed!"),
            (enemy, new() { boostType = CampBoostType.HealthBoost, affectEntireTeam = true }, null),
            (enemy, new() { boostType = CampBoostType.AttackBoost, broadcastBoost = true }, null),
            (own, pet, "You gained a pet Hatchling!"),
            (enemy, pet with { broadcastBoost = true }, $"{enemy.Name} has gained a pet Hatchling!"),
        ];
        foreach (var (captor, boost, line) in cases)
        {
            var before = Alerts().FirstOrDefault();
            Raise(events => events.OnCampBoostGranted(default, captor.EntityRef, boost));
            Assert.Equal(line == null ? before : (line, captor != enemy), Alerts().FirstOrDefault());
        }
    }

    [Fact]
    public void IdlingWarnsAndThenKicksButAHeldKeyIsNotIdling()
    {
        Open("pyro");
        var away = Objects.Find<PlayerAFKUI>()!;
        Devices.PressKey(Key.Space);
        Frames(5);
        Idle(Match.Rules.PlayerAFKWarningTime);
        Assert.Equal(0, away.WarnCanvas.Alpha);

        Devices.ReleaseKey(Key.Space);
        Frames(5);
        Idle(Match.Rules.PlayerAFKWarningTime);
        Assert.Equal(1, away.WarnCanvas.Alpha);
        Tap(Key.D);
        Assert.Equal(0, away.WarnCanvas.Alpha);

        // As players do who take a break, and who are called away while they decide about it.
        Tap(Key.Escape);
        Click("Foot/Quit");
        Assert.NotNull(Popup);
        Seconds(0.5f);
        Preferences.SetString(StoredRoom.RoomKey, "room");
        Idle(Match.Rules.PlayerAFKTimeout);
        Assert.Equal((0, true, ""), (away.WarnCanvas.Alpha, away.KickedCanvas.SceneObject.ActiveSelf, StoredRoom.Name));
        Tap(Key.Return);
        Until(() => Scenes.Active.Name == "Menu" && !LockstepGame.Running);

        static void Idle(FP seconds)
        {
            Match.Global->GameController.PlayersConnectionStatus[0].PlayerTimeoutCounter = seconds;
            Frames(6);
        }
    }

    [Fact]
    public void AWatcherLooksFromAboveAndFollowsHeroesByKeys()
    {
        MatchContent.Load();
        DirectMatch.Open(BotMatch.Create(7, "broken-canopy", null), showsLand: false, isWatched: true);
        Begin();
        var footer = Objects.Find<SpectatorFooterUI>()!;
        Assert.Equal((1, true, Team.None), (footer.UIParentCanvas.Alpha, Camera.Main!.Orthographic, ViewHelper.localTeam));
        Assert.Equal("", Objects.Find<ObjectiveMessageView>()!.objectiveText.Value);

        for (var i = 0; i < 3; i++)
            Tap(Key.R);
        Assert.Equal((0, false, Team.Red), (footer.UIParentCanvas.Alpha, Camera.Main.Orthographic, ViewHelper.localTeam));
        // A watcher's health bars keep their teams' colours, so portraits, map and buildings must too.
        Assert.Equal(Team.Blue, ViewHelper.FriendlyTeam);
        Tap(Key.E);
        Assert.Equal((false, Team.None), (FogOfWar.Enabled, ViewHelper.localTeam));
        Tap(Key.E);
        Assert.Equal((true, Team.Red), (FogOfWar.Enabled, ViewHelper.localTeam));

        // A finger on the button doesn't touch the world behind it.
        var next = Find("Tools/Next")!.ScreenRect.Center;
        var followed = new HashSet<Transform?>();
        for (var tap = 0; tap < 6; tap++)
        {
            Seconds(0.5f);
            Devices.BeginTouch(1, next);
            Frames(4);
            Devices.EndTouch(1);
            Frames(4);
            followed.Add(CameraController.instance!.FollowTarget);
        }
        Assert.Equal(6, followed.Count);
    }

    private static bool IsSeen(Component part) => CanvasGroup.Around(part.Transform)!.CombinedAlpha > 0.5f;

    private static (string Message, bool IsGood)[] Alerts() =>
        [.. Objects.FindAll<AlertFeedLine>().OrderBy(static line => line.Transform.SiblingIndex).Select(static line => (line.Message, line.IsTeamMessage))];

    private static void Kill(Character* victim) => Raise(_ => victim->CharacterData.CharacterDeath(Match, victim, ViewHelper.LocalPlayerEntityRef, null));
}
