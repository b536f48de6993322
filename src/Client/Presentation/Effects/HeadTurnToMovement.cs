using Thornmaw.Engine;
using Thornmaw.Lockstep;

namespace Thornmaw.Client;

/// <summary>Turns a creature's head to where it is steered, before the body follows.</summary>
public sealed class HeadTurnToMovement : Behaviour
{
    private static readonly int HeadOffset = Animator.Hash("HeadOffset");

    /// <summary>The frames that the head takes to turn.</summary>
    public float _turnMultiplier = 4;

    private Animator? _animator;
    private float _rotVel;
    private float _oldRot;
    private float angleDiff;
    private float _inputAtan2;
    private float _worldDirAtan2;

    public void Setup(Animator? animator) => (_animator, _rotVel, _oldRot) = (animator, 0, 0);

    /// <param name="input">Where the character is steered; nothing when it stands.</param>
    public void UpdateState(FPVector2 input)
    {
        _inputAtan2 = input == FPVector2.Zero ? _worldDirAtan2 : float.RadiansToDegrees(MathF.Atan2(input.Y.AsFloat, input.X.AsFloat));
        var forward = Transform.Forward;
        _worldDirAtan2 = float.RadiansToDegrees(MathF.Atan2(forward.Z, forward.X));
        angleDiff = MathF.IEEERemainder(_inputAtan2 - _worldDirAtan2, 360);
    }

    protected override void OnLateFrame()
    {
        if (_oldRot == angleDiff || !_animator.IsAlive() || Clock.FrameTime <= 0)
            return;
        var goal = Blend.SmoothDamp(_oldRot, angleDiff, ref _rotVel, Clock.SmoothFrameTime * _turnMultiplier);
        _oldRot = MathF.Round(goal * 10) / 10;
        _animator.SetFloat(HeadOffset, _oldRot);
    }
}
