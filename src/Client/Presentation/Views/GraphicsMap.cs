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

    public List<SceneObject> gameObjs = [];

    public void SetGraphicsEnabled(bool enabled)
    {
        foreach (var shown in gameObjs)
            shown.OrNothing()?.SetActive(enabled);
        SetMeshesEnabled(enabled);
    }

    public void SetMeshesEnabled(bool enabled)
    {
        foreach (var surface in meshRenderers)
            surface.Enabled = enabled;
        foreach (var surface in skinnedMeshRenderers)
            surface.Enabled = enabled;
    }

    public void AddGraphicObjs(IEnumerable<SceneObject> objects) => gameObjs.AddRange(objects);

    protected override void OnCreated()
    {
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
