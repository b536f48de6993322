using System.Numerics;
using Thornmaw.Client;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

// The chapters that lead into a match and back. Each begins at home.
internal sealed partial class Tour
{
    private void Tutorial()
    {
        Click("Home/HowToPlay");
        Until(static () => Objects.Find<CampaignUIManager>() is not null && Find("Loading screen/Content") is null, 60);
        Look("tutorial-flight");
        WaitUntilPlayBegins();
        var lesson = Objects.Find<CampaignUIManager>()!;
        var words = lesson.DescriptionText.GetComponent<Text>()!;
        for (var step = 1; step <= 4; step++)
        {
            Look($"tutorial-step-{step}");
            for (var (read, end) = (words.Value, Clock.Now + 30); words.Value == read && Clock.Now < end; Step())
                Follow(lesson);
            Devices.ReleaseAll();
        }
    }

    private void Match()
    {
        Click("Next/Battle");
        Until(static () => Find("Loading screen/Content") is not null);
        Look("match-loading", afterSeconds: 0.3f);
        Until(static () => Find("Loading screen/Content") is null, 60);
        Look("match-intro");
        WaitUntilPlayBegins();
        Look("match-start");
        Devices.PressKey(Key.T);
        Look("match-emotes", afterSeconds: 0.4f);
        Devices.ReleaseKey(Key.T);
        FollowTheTeamIntoAFight();
        Look("match-fight", afterSeconds: 0.1f);
        Tap(Key.Tab);
        Look("match-scoreboard");
        Tap(Key.Tab);
        Tap(Key.Escape);
        Look("match-settings");
        Tap(Key.Escape);

        WaitForTheEnd();
        var hud = Objects.Find<BrakkaUIView>()!;
        Until(() => hud.Victory.SceneObject.ActiveSelf || hud.Defeat.SceneObject.ActiveSelf);
        Look("match-banner");
        WaitForTheReport();
        Look("report");
        Click(Find("Page/Statistics")!.Parent!.Find("Summary")!);
        Look("report-summary");
        Click("Page/Save");
        Click("Page/Continue");
        WatchRewards("chest-new-tier");
        Look("home-after-match");
    }

    private void Replay()
    {
        Click("Row/Profile");
        Click("Items/Replay");
        WaitUntilPlayBegins();
        Look("replay");
        Visit("Tools/Above", "replay-overview");
    }

    /// <summary>The first match is a private one; from the second on the player chooses a hero.</summary>
    private void PreMatch()
    {
        Visit("Next/Battle", "pre-match");
        Peek("Choice/Info", "pre-match-details");
        Visit("Choice/Ready", "pre-match-ready");
        WaitUntilPlayBegins();
    }

    /// <summary>Turns the page, walks to the light, or attacks.</summary>
    private static void Follow(CampaignUIManager lesson)
    {
        if (lesson.SceneObject.GetComponentInChildren<Engine.Button>() is not null)
            Tap(Key.Return);
        else if (lesson.MovementTarget is { SceneObject.ActiveSelf: true } light)
            WalkTowards(light.Transform.Position);
        else
            Tap(Key.Space);
    }

    /// <summary>Walks after a bot of the own side, and stands and attacks whatever comes into view, until some blows have landed.</summary>
    private static unsafe void FollowTheTeamIntoAFight()
    {
        for (var end = Clock.Now + 120; Clock.Now < end && CharacterView.GetLockstepGameState() == GameState.Running; Step())
        {
            var hero = ViewHelper.GetLocalLockstepCharacter();
            if (hero->CharacterStatus.Stats.DamageDone >= 100)
                break;
            if (TargetingHelper.GetTarget(LockstepGame.Frame!, hero).IsNull)
            {
                WalkTowards(PlaceOfAnAlly());
                continue;
            }
            Devices.ReleaseAll();
            Tap(Key.Space);
        }
        Devices.ReleaseAll();
    }

    internal static unsafe Vector3 PlaceOfAnAlly()
    {
        var own = ViewHelper.GetLocalLockstepCharacter();
        for (var all = LockstepGame.Frame!.GetAllCharacters(); all.Next();)
        {
            var other = all.Current;
            if (other != own && other->CharacterData is HeroData && other->CharacterStatus.Team == own->CharacterStatus.Team)
                return new(other->Transform2D.Position.X.AsFloat, 0, other->Transform2D.Position.Y.AsFloat);
        }
        return Vector3.Zero;
    }

    /// <summary>Holds the movement keys that lead to the goal, as seen from the camera.</summary>
    internal static void WalkTowards(Vector3 goal)
    {
        var (way, view) = (goal - ViewHelper.localPlayerView!.Transform.Position, Camera.Main!.Transform.Right);
        var (right, up) = (way.X * view.X + way.Z * view.Z, way.Z * view.X - way.X * view.Z);
        foreach (var (key, distance) in new[] { (Key.D, right), (Key.A, -right), (Key.W, up), (Key.S, -up) })
        {
            if (distance > 1)
                Devices.PressKey(key);
            else
                Devices.ReleaseKey(key);
        }
    }
}
