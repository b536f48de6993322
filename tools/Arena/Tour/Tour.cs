using Thornmaw.Desktop;
using Thornmaw.Driver;
using Thornmaw.Engine;

namespace Thornmaw.Arena;

/// <summary>A new player who looks at everything. Frames are stepped without drawing; the window draws only for a picture.</summary>
internal sealed partial class Tour : DrivenGame
{
    private const float SecondsToSettle = 1.2f;

    private readonly Album _album;
    private readonly GameWindow _window;

    public Tour(Album album, Options options)
    {
        (_album, _window) = (album, new(options));
        // Weak bases end the match in a few minutes, and the rating lets its report show a rise to the next tier.
        TestServer.WeakenTheBases(Server.Content);
        Server.Content.Start.Rating = Server.Content.Tiers[0].Promote + 50;
    }

    public void Walk()
    {
        Action[] chapters =
        [
            FirstStart, Settings, Chests, Store, Loadout, Season, Missions, Upgrades, Friends, Tutorial, Match, Replay, Profile, PreMatch, Rarities,
        ];
        foreach (var chapter in chapters)
        {
            try
            {
                chapter();
                GoHome();
            }
            catch (TimeoutException stuck)
            {
                _album.Complain($"Pictures of {chapter.Method.Name} are missing. {stuck.Message}");
                Look("stuck");
                Server.IsSilent = false;
                Server.Start();
                Restart();
                GoHome();
            }
        }
        ReportErrors();
    }

    public override void Dispose()
    {
        _window.Dispose();
        base.Dispose();
    }

    /// <summary>Lets the screen come to rest, reads its texts and takes its picture.</summary>
    private void Look(string name, float afterSeconds = SecondsToSettle)
    {
        Seconds(afterSeconds);
        _album.Add(name, _window.Photograph);
        foreach (var fault in TextFaults.Find())
            _album.Complain(fault);
        ReportErrors();
    }

    private void Visit(string control, string name)
    {
        Click(control);
        Look(name);
    }

    /// <summary>Looks at a dialog, and closes it again.</summary>
    private void Peek(string control, string name)
    {
        Visit(control, name);
        Tap(Key.Escape);
    }

    private void VisitTabs(string window, string name)
    {
        Until(() => Find($"{window}/TitleRow/Tabs") is not null);
        foreach (var tab in Find($"{window}/TitleRow/Tabs")!.SceneObject.GetComponentsInChildren<Toggle>())
        {
            Click(tab);
            Look($"{name}-{tab.SceneObject.GetComponentInChildren<Text>()!.Value.ToLowerInvariant().Replace("& ", "").Replace(' ', '-')}");
        }
    }

    private void WatchRewards(string name)
    {
        var close = WaitForRewards();
        Look(name);
        Click(close);
    }

    private void ReportErrors()
    {
        foreach (var error in Errors)
            _album.Complain($"The game logs: {error}");
        Errors.Clear();
    }
}
