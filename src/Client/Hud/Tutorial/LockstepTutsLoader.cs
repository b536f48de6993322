using System.Collections;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;
using ZindleTools.Utilities;

namespace Thornmaw.Client;

/// <summary>Loads the scene of hints that the map's layout names, in a newcomer's first matches.</summary>
public sealed class LockstepTutsLoader : View
{
    public const string ForcePreference = "ForceTuts";

    private Scene? _hints;
    private Routine? _loading;

    [Inject] public TitleData? TitleData { get; set; }
    [Inject] public PlayerAccountData? PlayerAccountData { get; set; }

    public static bool IsForceTutsOn => Preferences.GetInt(ForcePreference) != 0;

    public bool IsUnderPlayCount()
    {
        if (PlayerAccountData is not null && TitleData is not null)
            return PlayerAccountData.GamesPlayed < Math.Max(1, TitleData.GroupMatchCountThreshold);
        Log.Warning(PlayerAccountData is null ? "PlayerAccountData is null" : "TitleData is null");
        return false;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        this.Listen<EventOnGameStart>(_ => this.RestartCoroutine(LoadHints(), ref _loading));
        this.Listen<EventOnGameEnded>(_ => UnloadHints());
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        UnloadHints();
    }

    private IEnumerator LoadHints()
    {
        // After a rejoin the match starts before the scene has its services.
        while (PlayerAccountData is null && !IsForceTutsOn)
            yield return null;
        if (_hints != null || LockstepGame.WatchingMatch || !(IsUnderPlayCount() || IsForceTutsOn))
            yield break;
        var name = Looks.Of<MapObjectivePointsDataAsset>(LockstepGame.RuntimeConfig?.MapObjectivePointsData.Instance)?.pathHelperScene;
        Log.Information($"TUTO: {name}");
        if (!string.IsNullOrEmpty(name))
            _hints = Scenes.Load(name, SceneLoadMode.Additive).Scene;
    }

    // Unloading also cancels a load that is still running.
    private void UnloadHints()
    {
        this.TryStopCoroutine(ref _loading);
        if (_hints != null)
            Scenes.Unload(_hints);
        _hints = null;
    }
}
