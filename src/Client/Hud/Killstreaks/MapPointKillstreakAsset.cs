using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>A killstreak that is called on a point of the map: the map opens, and a tap says where.</summary>
public abstract class MapPointKillstreakAsset : KillstreakDataAsset
{
    private readonly OneClickKillstreakMapHost mapHoster = new();
    private MiniMapCameraTap? MiniMap;

    public override void TargetingUI(int playerIndex, MiniMapCameraTap? mapTap)
    {
        if (!mapTap.IsAlive())
        {
            Log.Error("Killstreak TargetingUI Error: no maptap, can't open ");
            return;
        }
        MiniMap = mapTap;
        mapTap.CloseMinimap();
        mapTap.Host = mapHoster;
        mapTap.OpenMinimap();
        LocalInput.killstreakInput = this;
    }

    public override KillstreakInput GetInput(int player)
    {
        if (!MiniMap.IsAlive())
        {
            Log.Error("Killstreak TargetingUI Error: no maptap, can't target ");
            return default;
        }
        // Without this host, the map was closed or is used for something else.
        return MiniMap.Host == mapHoster ? mapHoster.GetInput(MiniMap) : default;
    }
}

public sealed class BombRunKillStreakAsset : MapPointKillstreakAsset;

public sealed class SmallDroneKillStreakAsset : MapPointKillstreakAsset;

public sealed class SatCannonKillStreakAsset : MapPointKillstreakAsset;

public sealed class MortarKillStreakAsset : MapPointKillstreakAsset;
