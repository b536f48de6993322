using System.Collections;
using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using ZindleTools.UI;
using ZindleTools.Utilities;

namespace Thornmaw.Client;

/// <summary>A number that sums up what hits a character in quick succession, and then flies off.</summary>
public sealed class DamageNumberDisplay : NumberDisplay
{
    private const float LineHeight = 50;

    public InterpelatedTextCounter textRenderer = null!;

    /// <summary>Seconds in which a further hit still adds to the number.</summary>
    public float accumulationGraceTime = 0.3f;

    /// <summary>From the character to the number, in units of the canvas.</summary>
    public Vector2 offset;

    /// <summary>Flies off in one of several ways, <see cref="anims"/>, instead of the usual one.</summary>
    public bool randomAnim;

    public List<string> anims = [];

    private ClipPlayer anim = null!;
    private Vector2 randomOffset;
    private FP damageSoFar;
    private double accumulationDeadline;
    private Routine? _delay;

    public CharacterView? entityTarg { get; private set; }
    public bool followTarget { get; private set; }

    public bool IsAccumulating => Clock.Now < accumulationDeadline;

    public Vector2 GetOffset() => offset + randomOffset;

    public void DisplayDamage(FP amount, CharacterView view)
    {
        var shown = (int)MathF.Ceiling(damageSoFar.AsFloat);
        if (entityTarg == view)
        {
            damageSoFar += amount;
        }
        else
        {
            (shown, damageSoFar, entityTarg) = (0, amount, view);
            randomOffset = new(Random.Shared.Next(-3, 3), Random.Shared.Next(-3, 3));
        }
        var sum = (int)MathF.Ceiling(damageSoFar.AsFloat);
        if (sum == shown)
            return;
        DisplayNumber(sum);
        followTarget = true;
        accumulationDeadline = Clock.Now + accumulationGraceTime;
        anim.Stop();
        anim.Sample("", 0);
    }

    /// <summary>Makes room for the next number of the same character, if this one can still be read.</summary>
    public void MoveUp(CharacterView view)
    {
        if (entityTarg == view)
            randomOffset.Y += LineHeight;
    }

    public override void DisplayNumber(int number)
    {
        if (textRenderer.CurrentValue != number)
            textRenderer.SetCurrentValue(number);
    }

    /// <summary>The number can no longer be read. Called by the clips.</summary>
    public void DamageDisplayOver() => (damageSoFar, entityTarg) = (0, null);

    /// <summary>The number is gone, and another character may have it. Called at the end of the clips.</summary>
    public void StopFollowing()
    {
        followTarget = false;
        Utilities.PoolController.DespawnInstance(this);
    }

    protected override void OnCreated() => anim = GetComponent<ClipPlayer>()!;

    protected override void OnEnabled() => this.RestartCoroutine(FlyOff(), ref _delay);

    protected override void OnDisabled() => DamageDisplayOver();

    private IEnumerator FlyOff()
    {
        accumulationDeadline = Clock.Now + accumulationGraceTime;
        while (IsAccumulating)
            yield return null;
        if (anim.Play(randomAnim && anims.Count > 0 ? anims[Random.Shared.Next(anims.Count)] : ""))
            yield break;
        // Without a clip nothing else would ever take the number away.
        StopFollowing();
    }
}
