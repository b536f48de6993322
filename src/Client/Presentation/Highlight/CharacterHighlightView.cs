using Thornmaw.Client;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Vexil.extensions.mediation;

namespace Thornmaw;

/// <summary>How the colour of a flash and its course over time are put together.</summary>
public enum HighlightMode
{
    additive,
    multiply,
    maskColor,
}

/// <summary>
/// Lights a character up when it is hurt, healed or strengthened in a way that concerns the player, and for as long as the
/// player attacks it or somebody of its group.
/// </summary>
public sealed class CharacterHighlightView : View
{
    /// <summary>What lights up; every surface below the view when nothing is named.</summary>
    public SceneObject[] hightlightedSceneobjects = [];

    public CharacterHighlightData? highlightData;
    public HighlightMode highlightMode = HighlightMode.multiply;

    private readonly List<(Material Material, DefaultMaterialProperties Usual)> hightlightedMaterials = [];
    private EntityPrefabRoot? entityPrefabRoot;
    private float clipTime;
    private Color currentColor;
    private Sprite? currentMatCap;
    private bool isFlashing;
    private bool isTargeted;
    private bool hasOutline;
    private bool dirty;

    public EntityPrefabRoot? EntityRoot => entityPrefabRoot ??= SceneObject.GetComponentInParent<EntityPrefabRoot>();
    public EntityRef EntityRef => EntityRoot?.EntityRef ?? EntityRef.None;
    public bool IsPlayer => ViewHelper.IsLocalPlayer(EntityRoot);
    public bool IsPlaying => isFlashing && clipTime <= highlightData!.highlightLifetime;

    public bool IsTargeted
    {
        get => isTargeted;
        set
        {
            if (value == isTargeted)
                return;
            (isTargeted, dirty) = (value, true);
            MarkForOutline(value);
        }
    }

    /// <summary>Sets what lights up, for bodies that are created later than their view.</summary>
    public void SetHighlightedSceneobjects(SceneObject[] objects)
    {
        ClearHighlight();
        Restore();
        hightlightedSceneobjects = objects;
        hightlightedMaterials.Clear();
    }

    public void OnCharacterDamaged(EntityRef attacker, float damage)
    {
        if (highlightData is { } data && data.TryGetColorOnCharacterDamaged(ViewHelper.IsLocalPlayer(attacker), IsPlayer, damage > 0, out var color))
            Flash(color, data.damageMatCapTexture);
    }

    public void OnCharacterBuffed(CampBoostType boost)
    {
        if (highlightData is { } data && data.TryGetColorOnBuff(IsPlayer, boost, out var color))
            Flash(color, data.buffMatcapTexture);
    }

    public void ClearHighlight() => (isFlashing, clipTime, dirty) = (false, 0, true);

    /// <summary>Without settings there is nothing to show, and no mediator is needed.</summary>
    public override void ScheduleViewEvent(BubbleType type)
    {
        if (highlightData != null)
            base.ScheduleViewEvent(type);
    }

    // A pooled view must not come back with its old highlight, and may get another body.
    protected override void OnDisabled()
    {
        base.OnDisabled();
        isFlashing = false;
        IsTargeted = false;
        Restore();
        hightlightedMaterials.Clear();
    }

    protected override void OnLateFrame()
    {
        if (highlightData == null)
            return;
        if (IsPlaying)
        {
            ShowFlash(highlightData);
            return;
        }
        if (isFlashing)
            ClearHighlight();
        if (!dirty)
            return;
        dirty = false;
        if (isTargeted && !hasOutline)
            Light(highlightData, highlightData.targetingColor, highlightData.highlightBrightnessOverLifetime.Evaluate(0), highlightData.targetingMatCapTexture);
        else
            Restore();
    }

    /// <summary>A body with an outline keeps its colours. Hidden surfaces are marked too, or would keep an old mark.</summary>
    private void MarkForOutline(bool marked)
    {
        var surfaces = (EntityRoot?.SceneObject ?? SceneObject).GetComponentsInChildren<MaterialTagController>(includeInactive: true);
        hasOutline = surfaces.Count > 0;
        foreach (var surface in surfaces)
            surface.UseTagValue(marked);
    }

    private void Flash(Color color, Sprite? matCap) => (currentColor, currentMatCap, isFlashing, clipTime, dirty) = (color, matCap, true, 0, true);

    private void ShowFlash(CharacterHighlightData data)
    {
        var part = data.highlightLifetime > 0 ? clipTime / data.highlightLifetime : 1;
        var (tint, flash) = (data.tintHighlightOverLifetime.Evaluate(part), currentColor);
        var color = highlightMode switch
        {
            HighlightMode.additive => new(tint.R + flash.R, tint.G + flash.G, tint.B + flash.B, tint.A + flash.A),
            HighlightMode.multiply => tint * flash,
            _ => new Color(1 - (1 - flash.R) * tint.R, 1 - (1 - flash.G) * tint.G, 1 - (1 - flash.B) * tint.B, 1 - (1 - flash.A) * tint.A),
        };
        Light(data, color, data.highlightBrightnessOverLifetime.Evaluate(clipTime), currentMatCap);
        clipTime += Clock.FrameTime;
    }

    private void Light(CharacterHighlightData data, Color color, float brightness, Sprite? matCap)
    {
        LoadMaterials();
        foreach (var (material, _) in hightlightedMaterials)
        {
            material.Shader = data.highlightShader;
            material.Color = color;
            material.Brightness = brightness;
            material.SetTexture(ShaderProperty.MatCap, matCap == null ? null : Texture.Of(matCap));
        }
    }

    private void Restore()
    {
        foreach (var (material, usual) in hightlightedMaterials)
        {
            material.Shader = usual.shader;
            material.Color = usual.color;
            material.Brightness = usual.brightness;
            material.SetTexture(ShaderProperty.MatCap, usual.matCapTex);
        }
    }

    private void LoadMaterials()
    {
        if (hightlightedMaterials.Count > 0)
            return;
        if (hightlightedSceneobjects.Length > 0)
        {
            foreach (var lit in hightlightedSceneobjects)
                Capture(lit.OrNothing()?.GetComponent<MeshRenderer>());
        }
        else
        {
            foreach (var surface in (EntityRoot?.SceneObject ?? SceneObject).GetComponentsInChildren<MeshRenderer>())
                Capture(surface);
        }
    }

    private void Capture(MeshRenderer? surface)
    {
        foreach (var material in surface?.Materials ?? [])
        {
            // The highlight would turn a see-through shield solid.
            if (material.Shader != Shader.Field)
                hightlightedMaterials.Add((material, new(material.Shader, material.GetTexture(ShaderProperty.MatCap), material.Color, material.Brightness)));
        }
    }

    private readonly record struct DefaultMaterialProperties(Shader shader, Texture? matCapTex, Color color, float brightness);
}
