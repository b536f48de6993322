using System.Globalization;
using Thornmaw.Engine;
using Vexil.extensions.injector;
using ZindleTools.UI;

namespace Thornmaw.Client;

/// <summary>Shows what a hero reaches at its top level, as figures and bars that can be compared between heroes.</summary>
public sealed class SkinParametersUILoader : AbstractSkinUILoader
{
    public SkinParameter attack = new();
    public SkinParameter defense = new();
    public SkinParameter health = new();
    public SkinParameter speed = new();

    [Inject] public SkinUtils SkinUtils { get; set; } = null!;

    protected override void LoadUI_Internal(SkinDataAsset? skin)
    {
        // A level beyond the table stands for its last.
        var top = skin?.Settings.GetStatsForLevel(int.MaxValue) ?? default;
        attack.Show(skin?.BasicAbility?.CalculateDPS(int.MaxValue) ?? 0, SkinUtils.MaxAttack);
        defense.Show(top.Armor.AsFloat, SkinUtils.MaxDefense);
        health.Show(top.MaxHealth.AsFloat, SkinUtils.MaxHealth);
        speed.Show(top.Speed.AsFloat, SkinUtils.MaxSpeed);
        if (disableOnNull)
            SceneObject.SetActive(skin != null);
    }
}

/// <summary>One stat of a skin's panel; each part is optional.</summary>
[Storable]
public sealed class SkinParameter
{
    public Text? text;
    public InterpelatedTextCounter? counter;
    public Slider? slider;

    internal void Show(float value, int maximum)
    {
        text?.Value = value.ToString("0.#", CultureInfo.InvariantCulture);
        counter?.SetTargetValue(value);
        slider?.MaxValue = maximum;
        slider?.Value = value;
    }
}
