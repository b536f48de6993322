using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Spawns a separate effect wherever an ability view shows something.</summary>
public sealed class CreateTimedPrefabEffect : Behaviour
{
    public SceneObject? PrefabToCreate;
    public AbilityView? AbilityView;
    public bool UseObjectPool = true;

    /// <summary>Called by the view once it knows how large its ability is.</summary>
    public void ScaleAndEnable()
    {
        if (PrefabToCreate == null || AbilityView == null)
            Log.Information("something is null, returning", this);
        else if (AbilityView.ScaleWithAbility)
            Spawn(PrefabToCreate, AbilityView.ScaleTrans);
    }

    protected override void OnEnabled()
    {
        if (PrefabToCreate == null || AbilityView == null)
            Log.Warning("something is null, returning", this);
        else if (!AbilityView.ScaleWithAbility)
            Spawn(PrefabToCreate, AbilityView.ScaleTrans);
    }

    private void Spawn(SceneObject template, Transform pose)
    {
        var effect = UseObjectPool ? PoolController.SpawnInstance(template) : template.Instantiate();
        (effect.Transform.Position, effect.Transform.Rotation, effect.Transform.LocalScale) = (pose.Position, pose.Rotation, pose.LocalScale);
        PoolController.SetInstanceActive(effect, true);
    }
}
