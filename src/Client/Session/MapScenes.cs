using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Opens the scene that belongs to the match's map.</summary>
internal sealed class MapScenes
{
    private Map? _map;
    private SceneLoad? _load;

    public unsafe void Follow(Frame frame)
    {
        if (_load != null)
        {
            if (!_load.IsDone)
                return;
            _load = null;
            LockstepCallbacks.Tell(0, static (listener, _) => listener.OnMapChangeDone());
            return;
        }
        var map = frame.Global->Map.Asset;
        if (map == null || map == _map)
            return;
        LockstepCallbacks.Tell(0, static (listener, _) => listener.OnMapChangeBegin());
        _map = map;
        _load = Scenes.Load(map.Name, SceneLoadMode.Additive);
    }
}
