using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>
/// A health bar on which lost health stays visible for a moment before it shrinks away, and regained health grows in. The
/// damage layer lies lowest and the healing layer on top; each may be missing.
/// </summary>
public sealed class ImpactHealthbar : Behaviour
{
    public Image? m_damageImpactSlider;
    public Image? m_actualHealthSlider;
    public Image? m_healImpactSlider;

    /// <summary>Seconds before the bar begins to catch up.</summary>
    public float m_impactDelay = 0.25f;

    /// <summary>Seconds that catching up takes.</summary>
    public float m_recoverDuration = 0.2f;

    private float m_target = 1;
    private bool inDelay;
    private bool _isMoving;
    private float _passed;
    private (float Damage, float Heal) _from;

    /// <summary>Jumps to a share of the full health, without an animation.</summary>
    public void SetHealthPercent(float part)
    {
        m_target = Math.Clamp(part, 0, 1);
        (_isMoving, inDelay) = (false, false);
        Set(m_damageImpactSlider, m_target);
        Set(m_actualHealthSlider, m_target);
        Set(m_healImpactSlider, m_target);
    }

    /// <summary>Follows gradual changes of health without cutting a hit's animation short.</summary>
    public void Follow(float part)
    {
        part = Math.Clamp(part, 0, 1);
        if (part == m_target)
            return;
        if (!_isMoving)
        {
            SetHealthPercent(part);
            return;
        }
        m_target = part;
        _from = (Math.Max(_from.Damage, part), Math.Min(_from.Heal, part));
        Set(m_actualHealthSlider, part);
        Set(m_healImpactSlider, Math.Min(m_healImpactSlider?.FillAmount ?? part, part));
    }

    /// <summary>Animates a hit or a heal that leaves this share of the full health.</summary>
    public void AddImpact(float part)
    {
        if (!IsActiveAndEnabled)
            return;
        part = Math.Clamp(part, 0, 1);
        // Hits in quick succession add up to one loss; a loss that is already shrinking away is dropped for the new one.
        var damage = m_damageImpactSlider?.FillAmount ?? m_target;
        var heal = m_healImpactSlider?.FillAmount ?? m_target;
        _from = inDelay
            ? (Math.Max(damage, part), Math.Min(heal, part))
            : (Math.Max(Math.Min(damage, m_target), part), Math.Min(Math.Max(heal, m_target), part));
        Set(m_damageImpactSlider, _from.Damage);
        Set(m_actualHealthSlider, part);
        Set(m_healImpactSlider, _from.Heal);
        (m_target, _passed, inDelay, _isMoving) = (part, 0, true, true);
    }

    protected override void OnEnabled() => SetHealthPercent(1);

    protected override void OnFrame()
    {
        if (!_isMoving)
            return;
        _passed += Clock.SmoothFrameTime;
        if (_passed < m_impactDelay)
            return;
        inDelay = false;
        var recovered = m_recoverDuration > 0 ? Math.Min((_passed - m_impactDelay) / m_recoverDuration, 1) : 1;
        Set(m_damageImpactSlider, float.Lerp(_from.Damage, m_target, recovered));
        Set(m_healImpactSlider, float.Lerp(_from.Heal, m_target, recovered));
        _isMoving = recovered < 1;
    }

    private static void Set(Image? layer, float part)
    {
        if (layer.IsAlive())
            layer.FillAmount = part;
    }
}
