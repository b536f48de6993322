using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Marks the materials of a surface for cameras that draw only one kind, such as that of the outline.</summary>
public sealed class MaterialTagController : Behaviour
{
    /// <summary>Marks this surface alone, not all that share its materials.</summary>
    public bool instanced;

    [Stored] private bool m_toggle = true;
    [Stored] private string m_TagKey = "Mask";
    [Stored] private string m_TagValue = "Enable";

    public string TagKey
    {
        get => m_TagKey;
        set => Change(ref m_TagKey, value);
    }

    public string TagValue
    {
        get => m_TagValue;
        set => Change(ref m_TagValue, value);
    }

    public void ToggleOverridenTag() => UseTagValue(!m_toggle);

    public void UseTagValue(bool use)
    {
        m_toggle = use;
        Apply();
    }

    protected override void OnEnabled() => Apply();

    private void Change(ref string field, string value)
    {
        if (field == value)
            return;
        field = value;
        Apply();
    }

    private void Apply()
    {
        if (!IsActiveAndEnabled || GetComponent<Renderer>() is not { } surface)
            return;
        foreach (var material in instanced ? surface.Materials : surface.SharedMaterials)
            material.SetOverrideTag(m_TagKey, m_toggle ? m_TagValue : "");
    }
}
