using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Shows the one of several objects that is made for the quality level.</summary>
public sealed class QualityControlledLOD : Behaviour
{
    /// <summary>From level 0 up; the last also serves all higher levels.</summary>
    public SceneObject[] lodPrefabs = [];

    protected override void OnCreated()
    {
        Listen(QualitySettingsDropdown.OnQualitySettingChanged, Apply, Until.Destroyed);
        Apply(Quality.Level);
    }

    private void Apply(int level)
    {
        for (var i = 0; i < lodPrefabs.Length; i++)
            lodPrefabs[i].SetActive(i == Math.Min(level, lodPrefabs.Length - 1));
    }
}
