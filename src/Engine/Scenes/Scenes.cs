namespace Thornmaw.Engine;

/// <summary>The scenes that are open. New objects go into the active one.</summary>
public static class Scenes
{
    private static readonly List<Scene> Open = [];

    /// <summary>Holds what survives every change of scene; it is never listed.</summary>
    public static Scene Persistent { get; private set; } = new("Persistent") { IsLoaded = true };

    public static Scene Active { get; private set; } = OpenEmpty();

    public static IReadOnlyList<Scene> All => Open;

    internal static void Move(SceneObject root, Scene scene)
    {
        root.Scene.RemoveRoot(root);
        scene.AddRoot(root);
    }

    internal static void FinishLoads() { }

    internal static void Reset()
    {
        foreach (var scene in Open) scene.Close();
        Open.Clear();
        Persistent.Close();
        Persistent.IsLoaded = true;
        Active = OpenEmpty();
    }

    private static Scene OpenEmpty()
    {
        var scene = new Scene("") { IsLoaded = true };
        Open.Add(scene);
        return scene;
    }
}
