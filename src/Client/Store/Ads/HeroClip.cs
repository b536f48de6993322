using System.Collections;
using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The rewarded video: three random heroes show off in a glade one after another, then cheer together.</summary>
public sealed class HeroClip : Behaviour
{
    private const float RunSeconds = 1;
    private const float SoloSeconds = 3.8f;
    private const float FinaleSeconds = 3.6f;
    private const float FacingCameraDegrees = 180;

    /// <summary>Where the heroes stand, in the order in which they come.</summary>
    public Transform[] marks = [];

    /// <summary>Everything in the glade; only the clip's camera sees it.</summary>
    public Transform set = null!;

    public Camera camera = null!;
    public SceneObject caption = null!;
    public Text heroName = null!;
    public Text heroLine = null!;
    public SceneObject[] finale = [];
    public ProgressBar progress = null!;
    public Text countdown = null!;
    public AudioSource sound = null!;
    public AudioClip entranceSound = null!;
    public AudioClip showOffSound = null!;

    private readonly List<Animator> _heroes = [];
    private float _seconds;
    private int _shownSecondsLeft;
    private Vector3 _focus;
    private float _distance = 13;
    private (Vector3 Focus, float Distance) _shot;

    public Promise<ShowResult> Ended { get; } = new("Rewarded video");

    private float LengthSeconds => marks.Length * SoloSeconds + FinaleSeconds;

    public void Skip() => End(ShowResult.Skipped);

    protected override void OnCreated()
    {
        foreach (var part in set.SceneObject.GetComponentsInChildren<Transform>(includeInactive: true))
            part.SceneObject.Layer = set.SceneObject.Layer;
        StartRoutine(Play());
        _focus = _shot.Focus;
    }

    protected override void OnFrame()
    {
        _seconds += Clock.FrameTime;
        progress.Value = _seconds / LengthSeconds;
        var secondsLeft = (int)MathF.Ceiling(LengthSeconds - _seconds);
        if (secondsLeft != _shownSecondsLeft)
            countdown.Value = $"Reward in {_shownSecondsLeft = secondsLeft}";
        MoveCamera();
        if (_seconds >= LengthSeconds)
            End(ShowResult.Finished);
    }

    // The clip may be destroyed with its scene before it has ended.
    protected override void OnDestroyed()
    {
        if (Ended.IsPending)
            Ended.Resolve(ShowResult.Failed);
    }

    private IEnumerator Play()
    {
        var chosen = Looks.Wrappers<SkinDataAsset>().Where(static skin => skin.Hero == skin).OrderBy(static _ => Dice.Range(0f, 1f)).ToArray();
        for (var i = 0; i < marks.Length; i++)
        {
            for (var solo = Solo(chosen[i], marks[i]); solo.MoveNext();)
                yield return solo.Current;
        }
        _shot = (new(0, 1.7f, 0), 13);
        foreach (var part in finale)
            part.SetActive(true);
        foreach (var hero in _heroes)
            hero.SetTrigger("Win");
    }

    private IEnumerator Solo(SkinDataAsset skin, Transform mark)
    {
        var (hero, end) = (Enter(skin), Clock.Now + SoloSeconds);
        var (place, side) = (mark.LocalPosition, mark.LocalPosition.X > 0 ? 1 : -1);
        var start = place + new Vector3(side * 4.5f, 0, place.X == 0 ? -2.5f : 1);
        _shot = (place + new Vector3(1.1f, 1.35f, 0), 8.2f);
        sound.PlayOneShot(entranceSound);

        var heading = MathF.Atan2(place.X - start.X, place.Z - start.Z) * 180 / MathF.PI;
        for (var part = 0f; part < 1;)
        {
            part = MathF.Min(1, part + Clock.FrameTime / RunSeconds);
            var braking = Blend.InverseLerp(0.7f, 1, part);
            hero.Transform.LocalPosition = Vector3.Lerp(start, place, MathF.Sin(part * MathF.PI / 2));
            hero.Transform.LocalRotation = Rotations.Euler(0, Blend.LerpAngle(heading, FacingCameraDegrees + mark.LocalAngles.Y, braking), 0);
            hero.SetFloat("MoveSpeed", 1 - braking);
            yield return null;
        }

        (heroName.Value, heroLine.Value) = (skin.CatalogItem.DisplayName, skin.CatalogItem.Description);
        caption.SetActive(true);
        hero.SetBool("Stage", true);
        hero.SetTrigger("Flourish");
        sound.PlayOneShot(showOffSound);
        yield return Wait.Seconds(1.6f);
        hero.SetTrigger("Attack");
        yield return Wait.Until(() => Clock.Now >= end);
        caption.SetActive(false);
    }

    // Uses only the body and the animator of the hero's rig, because the other components need a running match.
    private Animator Enter(SkinDataAsset skin)
    {
        var rig = skin.GraphicPrefab!;
        var hero = new SceneObject(skin.Name, set) { Layer = set.SceneObject.Layer };
        hero.AddComponent<SkinnedMeshRenderer>().BodyName = skin.Body != "" ? skin.Body : rig.GetComponent<SkinnedMeshRenderer>()!.BodyName;
        var animator = hero.AddComponent<Animator>();
        animator.Controller = rig.GetComponent<Animator>()!.Controller;
        _heroes.Add(animator);
        return animator;
    }

    private void MoveCamera()
    {
        var ease = 1 - MathF.Exp(-3 * Clock.FrameTime);
        (_focus, _distance) = (Vector3.Lerp(_focus, _shot.Focus, ease), float.Lerp(_distance, _shot.Distance, ease));
        var away = Vector3.Normalize(new(0.12f * MathF.Sin(_seconds * 0.55f), 0.17f, -1));
        camera.Transform.LocalPosition = _focus + away * _distance;
        camera.Transform.LocalRotation = Rotations.Look(-away);
    }

    private void End(ShowResult result)
    {
        if (!Ended.IsPending)
            return;
        SceneObject.SetActive(false);
        Ended.Resolve(result);
        SceneObject.Destroy();
    }
}
