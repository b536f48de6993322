using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>A scene on its way: being loaded, held back before its activation, or open already.</summary>
public sealed class SceneLoadStatus
{
    private const float OnlyActivationLeft = 0.9f;

    private readonly SceneLoad? _load;

    public SceneLoadStatus(string sceneName, SceneLoadMode mode, bool allowActivation)
    {
        if (Scenes.Find(sceneName) is { IsLoaded: true } open)
        {
            Scene = open;
            return;
        }
        _load = Scenes.Load(sceneName, mode);
        _load.AllowActivation = allowActivation;
        Scene = _load.Scene;
    }

    /// <summary>Null when there is no scene of that name.</summary>
    public Scene? Scene { get; }

    public float Progress => _load?.Progress ?? 1;

    public bool IsLoaded => _load switch
    {
        null => Scene!.IsLoaded,
        { AllowActivation: true } => _load.IsDone,
        _ => _load.Progress >= OnlyActivationLeft,
    };

    /// <summary>The scene doesn't exist or couldn't be built.</summary>
    public bool HasFailed => Scene == null || !Scenes.All.Contains(Scene);

    /// <summary>If a faulty file has made the scene fail, the exception that names it.</summary>
    public Exception? Fault => _load?.Fault;

    public void AllowActivation() => _load?.AllowActivation = true;
}
