using System.Collections;
using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>An icon that jumps up, hangs for a moment, and darts to its counter.</summary>
public sealed class IconFlyAnim : Behaviour
{
    private const float HangSeconds = 0.25f;

    public Image iconFly = null!;
    public float initFly = 0.5f;
    public float timeAnimation = 1;
    public AudioClip? arrivalSound;

    public void InitIconFly(Sprite? icon, Transform target)
    {
        iconFly.Sprite = icon;
        StartRoutine(Fly(target));
    }

    private IEnumerator Fly(Transform target)
    {
        var start = Transform.Position;
        var waypoint = start + new Vector3(Dice.Range(-110f, 110f), Dice.Range(50f, 150f), 0) * Transform.WorldScale.X;
        for (float part = 0, speed = Dice.Range(0.8f, 1.1f) / initFly; part < 1; part += Clock.SmoothFrameTime * speed)
        {
            Transform.Position = Vector3.Lerp(start, waypoint, 1 - MathF.Pow(1 - part, 3));
            yield return null;
        }
        yield return Wait.Seconds(HangSeconds);
        for (float part = 0, speed = Dice.Range(1.5f, 2f) / timeAnimation; part < 1 && target.IsAlive(); part += Clock.SmoothFrameTime * speed)
        {
            Transform.Position = Vector3.Lerp(waypoint, target.Position, part * part);
            Transform.LocalScale = new(1 - 0.3f * part);
            yield return null;
        }
        if (arrivalSound is not null)
            Transform.Parent!.GetComponent<AudioSource>()?.PlayOneShot(arrivalSound);
        SceneObject.Destroy();
    }
}
