using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Everything that makes up a rig, so that it can be shown and hidden as a whole.</summary>
public sealed class GraphicsMap : Behaviour
{
    /// <summary>All surfaces below the rig when none is named.</summary>
    public List<MeshRenderer> meshRenderers = [];

    public List<SkinnedMeshRenderer> skinnedMeshRenderers = [];

    /// <summary>The surfaces that wear a skin's colours.</summary>
    public List<SkinnedMeshRenderer> skinMeshses = [];

    /// <summary>Hidden with the rig. Its attach points are added automatically, so that a hidden rig shows no effects.</summary>
    public List<SceneObject> gameObjs = [];

    private Tread? _tread;

    public bool IsShown { get; private set; } = true;

    public void SetGraphicsEnabled(bool enabled)
    {
        foreach (var shown in gameObjs)
            shown.OrNothing()?.SetActive(enabled);
        SetMeshesEnabled(enabled);
    }

    public void SetMeshesEnabled(bool enabled)
    {
        IsShown = enabled;
        // Grass that moves would give a hidden character away.
        _tread?.Enabled = enabled;
        foreach (var surface in meshRenderers)
            surface.Enabled = enabled;
        foreach (var surface in skinnedMeshRenderers)
            surface.Enabled = enabled;
    }

    public void AddGraphicObjs(IEnumerable<SceneObject> objects) => gameObjs.AddRange(objects);

    protected override void OnCreated()
    {
        _tread = GetComponent<Tread>();
        if (GetComponent<TargetMap>() is { } points)
            gameObjs.AddRange(points.Targets.Values.Distinct().Select(static point => point.SceneObject));
        if (meshRenderers.Count + skinnedMeshRenderers.Count == 0)
        {
            foreach (var surface in SceneObject.GetComponentsInChildren<MeshRenderer>(includeInactive: true))
            {
                if (surface is SkinnedMeshRenderer skinned)
                    skinnedMeshRenderers.Add(skinned);
                else
                    meshRenderers.Add(surface);
            }
        }
        if (skinMeshses.Count == 0)
            skinMeshses.AddRange(skinnedMeshRenderers);
    }
}
