using System.Collections;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>
/// Turns a map into a place: lanes become paths, walls ridges and ramparts, brush tall grass, and jungle grows where nobody
/// can go. Anything that only one map has is drawn by the strokes.
/// </summary>
public sealed class Arena : Behaviour
{
    /// <summary>The map to show; that of the match when nothing is set.</summary>
    public string Map = "";

    /// <summary>The layout, which places bases and camps; the one that is named after the map when nothing is set.</summary>
    public string Layout = "";

    /// <summary>Rivers, lakes and clearings of this map.</summary>
    public List<GroundStroke> Strokes = [];

    private Routine? _building;

    public bool IsBuilding => _building is { IsRunning: true };

    /// <summary>The exception that stopped the building, if any.</summary>
    public Exception? Fault => _building?.Fault;

    protected override void OnCreated()
    {
        var map = LockstepGame.RuntimeConfig?.Map.Instance;
        if (Map != "")
        {
            MatchContent.Prepare();
            map = AssetDatabase.Current.All.OfType<Map>().FirstOrDefault(candidate => candidate.Name == Map);
        }
        var layoutName = Layout == "" ? $"{map?.Name}-layout" : Layout;
        var layout = AssetDatabase.Current.All.OfType<MapObjectivePointsData>().FirstOrDefault(data => data.Name == layoutName);
        if (map == null || layout == null)
        {
            Log.Warning($"There is no map '{Map}' with a layout to build the arena from.", this);
            return;
        }
        _building = StartRoutine(Build(new ArenaPlan(map, layout)));
    }

    /// <summary>Over several frames, so that the game goes on telling the other players that it is loading.</summary>
    private IEnumerator Build(ArenaPlan plan)
    {
        yield return null;
        var ground = ArenaGround.Paint(Transform, plan, Strokes);
        yield return null;
        var props = new Props(Transform, plan, ground.Map);
        ArenaWalls.Build(props, plan);
        ArenaHomes.Build(props, plan, Transform);
        yield return null;
        ArenaWilds.Build(props, plan);
    }
}
