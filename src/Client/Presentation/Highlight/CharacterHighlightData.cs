using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw;

/// <summary>Which healing lights a character up.</summary>
[Flags]
public enum HealingType
{
    None = 0,
    OnDamage = 1,
    OnBuff = 2,
}

/// <summary>How characters light up: colours, lengths, and which events count.</summary>
public sealed class CharacterHighlightData : DataAsset
{
    [Stored] private HealingType m_showHealingHighlight = HealingType.OnBuff;
    [Stored] private bool m_showBuffsOnNonPlayer;

    public Shader highlightShader = Shader.Highlight;

    /// <summary>Seconds of a flash.</summary>
    public float highlightLifetime = 0.3f;

    /// <summary>For characters that the player attacks.</summary>
    public Color targetingColor = new(1, 0.92156863f, 0.015686275f);

    /// <summary>For characters that the player hurts.</summary>
    public Color enemyDamagedColor = Color.White;

    /// <summary>For the player's own hero when it is hurt.</summary>
    public Color playerDamagedColor = new(1, 0, 0);

    public Color healedColor = new(0, 1, 0);
    public Color aggroBuffColor = new(1, 0.5f, 0);
    public Color speedBuffColor = new(0, 1, 1);
    public Color specialBuffColor = new(0.5f, 0, 1);

    /// <summary>Position 0 is the start of the flash, and 1 its end.</summary>
    public Gradient tintHighlightOverLifetime = Gradient.Parse("0 #FFFFFF, 1 #808080");

    /// <summary>By the seconds since the flash began.</summary>
    public Curve highlightBrightnessOverLifetime = Curve.Parse("0 1.5, 0.3 1");

    public Sprite? targetingMatCapTexture;
    public Sprite? damageMatCapTexture;
    public Sprite? buffMatcapTexture;

    public bool TryGetColorOnCharacterDamaged(bool attackerIsPlayer, bool targetIsPlayer, bool isDamage, out Color color)
    {
        color = !isDamage ? healedColor : attackerIsPlayer ? enemyDamagedColor : playerDamagedColor;
        return isDamage ? attackerIsPlayer || targetIsPlayer : (m_showHealingHighlight & HealingType.OnDamage) != 0;
    }

    public bool TryGetColorOnBuff(bool isPlayer, CampBoostType boost, out Color color)
    {
        color = boost switch
        {
            CampBoostType.AttackBoost => aggroBuffColor,
            CampBoostType.HealthBoost => healedColor,
            CampBoostType.SpeedBoost => speedBuffColor,
            _ => specialBuffColor,
        };
        return (isPlayer || m_showBuffsOnNonPlayer) && boost != CampBoostType.None;
    }
}
