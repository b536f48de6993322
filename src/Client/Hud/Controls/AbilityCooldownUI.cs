using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Covers an ability's button while it cools down.</summary>
public sealed unsafe class AbilityCooldownUI : Behaviour
{
    public MobaAbilityButtonsManager? manager;
    public int abilityIndex;
    public Image? cooldownImageFill;

    /// <summary>Counts the seconds down.</summary>
    public Text? secondsText;

    private int _shownSeconds;

    /// <summary>From 1, just used, down to 0, ready.</summary>
    public static float GetAbilityCooldownPercent(int abilityIndex)
    {
        var hero = ViewHelper.GetLocalLockstepCharacter();
        if (hero == null || Looks.Of<HeroDataAsset>(hero->CharacterData) == null)
            return 0;
        var cooldown = HeroAbilities.StatsOf(hero, abilityIndex).Cooldown.AsFloat;
        return cooldown < 0.01f ? 0 : float.Clamp(HeroAbilities.Cooldown(hero, abilityIndex) / cooldown, 0, 1);
    }

    protected override void OnEnabled()
    {
        manager = manager.OrNothing() ?? SceneObject.GetComponentInParent<MobaAbilityButtonsManager>();
        cooldownImageFill = cooldownImageFill.OrNothing() ?? GetComponent<Image>();
        if (manager == null || cooldownImageFill == null)
            Enabled = false;
    }

    protected override void OnFrame()
    {
        cooldownImageFill!.FillAmount = GetAbilityCooldownPercent(abilityIndex);
        if (secondsText == null)
            return;
        var hero = ViewHelper.GetLocalLockstepCharacter();
        // The basic attack is ready again before anybody could read a number.
        var seconds = hero == null || abilityIndex == 0 ? 0 : int.Max((int)MathF.Ceiling(HeroAbilities.Cooldown(hero, abilityIndex)), 0);
        if (seconds == _shownSeconds)
            return;
        _shownSeconds = seconds;
        secondsText.Value = seconds > 0 ? $"{seconds}" : "";
    }
}
