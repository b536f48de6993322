using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Adds the details of every quality level up to the chosen one, and takes away those above it.</summary>
public sealed class QualityControlledPrefabInstantiation : Behaviour
{
    public LodLevelPrefabs[] lodPrefabsPerLevel = [];

    /// <summary>One entry for each level whose objects exist.</summary>
    private readonly Stack<List<SceneObject>> instancesPerLevel = [];

    protected override void OnCreated()
    {
        Listen(QualitySettingsDropdown.OnQualitySettingChanged, Apply, Until.Destroyed);
        Apply(Quality.Level);
    }

    private void Apply(int level)
    {
        var wanted = Math.Min(level + 1, lodPrefabsPerLevel.Length);
        while (instancesPerLevel.Count < wanted)
            instancesPerLevel.Push([.. lodPrefabsPerLevel[instancesPerLevel.Count].prefabs.Select(template => template.Instantiate(Transform))]);
        while (instancesPerLevel.Count > wanted)
            instancesPerLevel.Pop().ForEach(static detail => detail.Destroy());
    }

    /// <summary>The templates that one level adds.</summary>
    [Storable]
    public sealed class LodLevelPrefabs
    {
        public SceneObject[] prefabs = [];
    }
}
