using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>A mark on the ground that follows somebody, turns, and changes as its time runs out.</summary>
public sealed class TimedGradientUITargeter : Behaviour, IPoolable
{
    /// <summary>Counts its own time. When false, the owner passes it to <see cref="ApplyColor"/>.</summary>
    public bool RunTimer;

    /// <summary>What turns and grows; this object itself when nothing is set.</summary>
    public Transform? graphicTransform;

    public Transform? targetTransform;
    public Projector? graphic;
    public Gradient colorOverLifetime = Gradient.Parse("0 #FFFFFF, 1 #FF3020");

    /// <summary>Degrees a second.</summary>
    public Curve rotationSpeedOverLifetime = Curve.Linear(0, 0, 1, 0);

    public Curve UniformScaleOverLifetime = Curve.Linear(0, 1, 1, 1);

    [Stored] private float gradientLifetime = 1;
    private float lifeTimer;
    private bool m_isActive;

    /// <summary>Seconds.</summary>
    public float GradientLifetime
    {
        get => gradientLifetime;
        set => gradientLifetime = value;
    }

    public float LifeTimer
    {
        get => lifeTimer;
        set => lifeTimer = value;
    }

    public bool IsActive
    {
        get => m_isActive;
        set
        {
            (m_isActive, lifeTimer) = (value, 0);
            SceneObject.SetActive(value);
            Enabled = value;
        }
    }

    public void ResetLifetime() => lifeTimer = 0;

    public void Activate()
    {
        if (graphic.IsAlive())
            IsActive = true;
    }

    public void Deactivate() => IsActive = false;

    public void ApplyColor(float timer)
    {
        if (!graphic.IsAlive() || gradientLifetime <= 0)
            return;
        lifeTimer = float.Clamp(timer, 0, gradientLifetime);
        graphic.Color = colorOverLifetime.Evaluate(lifeTimer / gradientLifetime);
    }

    protected override void OnLateFrame()
    {
        if (RunTimer)
            ApplyColor(lifeTimer + Clock.FrameTime);
        if (targetTransform.IsAlive())
            Transform.Position = targetTransform.Position;
        if (gradientLifetime <= 0)
            return;
        var turned = graphicTransform.OrNothing() ?? Transform;
        lifeTimer = float.Clamp(lifeTimer, 0, gradientLifetime);
        var age = lifeTimer / gradientLifetime;
        // The mark lies flat on the ground, so it turns about the vertical axis.
        turned.LocalRotation *= Quaternion.CreateFromAxisAngle(Vector3.UnitY, rotationSpeedOverLifetime.Evaluate(age) * Clock.SmoothFrameTime * MathF.PI / 180);
        turned.LocalScale = new(UniformScaleOverLifetime.Evaluate(age));
    }
}
