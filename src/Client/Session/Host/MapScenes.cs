using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Opens the scene that belongs to the match's map.</summary>
internal sealed class MapScenes
{
    private Map? _map;
    private SceneLoadStatus? _load;
    private Scene? _scene;

    public unsafe void Follow(Frame frame)
    {
        if (_load != null)
        {
            if (!_load.IsLoaded)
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
        // Usually the scene is open already, because the loading of the match has built its land.
        _load = new(map.Name, SceneLoadMode.Additive, allowActivation: true);
        _scene = _load.Scene;
    }

    /// <summary>Unloads the map's scene, when the match is over.</summary>
    public void Close()
    {
        if (_scene != null)
            Scenes.Unload(_scene);
    }
}
