using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Shows past matches as rows.</summary>
public sealed class MatchGroupUILoader : Behaviour, IuiLoader<IEnumerable<Match>>
{
    public bool disableOnNull;
    public MatchUILoader rowPrefab = null!;

    /// <summary>This object when unset.</summary>
    public Transform? container;

    // Cached, because each check reads a file. No replay is written while the menu is open.
    private readonly Dictionary<string, bool> _hasReplay = [];

    /// <summary>The player from whose side the rows tell the result.</summary>
    public string? PlayerID { get; set; }

    public void LoadToUIReverse(IEnumerable<Match>? matches) => LoadToUI(matches?.Reverse());

    public void LoadToUI(IEnumerable<Match>? matches)
    {
        this.ShowFor(matches, disableOnNull);
        (container ?? Transform).FillWithRows(rowPrefab.SceneObject, matches ?? [], (row, match) =>
        {
            var loader = row.GetComponent<MatchUILoader>()!;
            (loader.PlayerID, loader.HasReplay) = (PlayerID, _ => HasReplay(match));
            loader.LoadToUI(match);
        });
    }

    private bool HasReplay(Match match)
    {
        if (_hasReplay.TryGetValue(match.matchID, out var known))
            return known;
        var found = _hasReplay[match.matchID] = LockstepGame.ReplayValid(match.matchID);
        // A server that was out of reach when the replay was saved doesn't know of it, and would drop the match's row.
        if (found && !match.HasReplay)
            PromiseCloudScript.KeepUserMatchHistory(match.matchID).CatchAndDone();
        return found;
    }
}
