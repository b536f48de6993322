using System.Collections;
using System.Numerics;
using Thornmaw.Engine;
using ZindleTools.Utilities;

namespace Thornmaw.Client;

/// <summary>
/// Moves each character of a text as a clip says, one after the other. The clip moves a part called "self"; its first second
/// is played.
/// </summary>
public sealed class TextCharacterTransformAnimator : Behaviour
{
    private const float FrameRate = 60;
    private readonly List<Matrix4x4> matrixCache = [];
    [Stored] private Text? m_Text;
    [Stored] private AnimatorController? m_clips;
    [Stored] private string m_perCharacterTransformAnimationClip = "";

    /// <summary>Seconds before the first character moves; a negative delay begins in the middle.</summary>
    [Stored] private float m_textAnimationDelay;

    [Stored] private float m_perCharacterAnimationDelay = 0.15f;
    [Stored] private float m_perCharacterAnimationDelayAcceleration;
    [Stored] private float m_animationSpeed = 1;
    [Stored] private bool m_randomizeOrder;
    [Stored] private bool m_PlayOnEnable = true;
    private Vector3[] cachedMeshInfo = [];
    private int[] randomCache = [];
    private bool isDirty = true;
    private bool m_pause;
    private Routine? handle;
    private AnimationClip? m_lastClip;
    private float m_lastPlaySpeed = -1;

    /// <summary>Plays with the settings of the template.</summary>
    public void PlayTextAnimation() => PlayTextAnimation(
        m_textAnimationDelay, m_perCharacterAnimationDelay, m_animationSpeed, null, m_perCharacterAnimationDelayAcceleration);

    public void PlayTextAnimation(
        float startDelay, float perCharacterDelay, float playSpeed = 1, AnimationClip? clip = null, float perCharacterDelayAcceleration = 0)
    {
        clip ??= m_clips?.Clips.GetValueOrDefault(m_perCharacterTransformAnimationClip);
        if (clip is null || !m_Text.IsAlive() || playSpeed <= float.Epsilon)
            return;
        this.RestartCoroutine(Play(m_Text, clip, startDelay, perCharacterDelay, playSpeed, perCharacterDelayAcceleration), ref handle);
    }

    public void Stop() => this.TryStopCoroutine(ref handle);

    /// <summary>Halts the animation, or lets it go on.</summary>
    public void Pause() => m_pause = !m_pause;

    protected override void OnCreated() => m_Text ??= GetComponent<Text>();

    protected override void OnEnabled()
    {
        Text.Changed += OnTextChanged;
        if (m_PlayOnEnable)
            PlayTextAnimation();
    }

    protected override void OnDisabled()
    {
        Text.Changed -= OnTextChanged;
        Stop();
    }

    private void OnTextChanged(Text text) => isDirty |= text == m_Text;

    private IEnumerator Play(Text text, AnimationClip clip, float startDelay, float perCharacterDelay, float speed, float acceleration)
    {
        var timer = MathF.Max(0, -startDelay);
        m_pause = false;
        text.ForceUpdate();
        SampleClip(clip, speed);
        var duration = startDelay + clip.Length / speed;
        while (timer < perCharacterDelay * text.CharacterCount + duration)
        {
            if (!m_pause && text.CharacterCount == 0)
                timer += Clock.FrameTime * speed;
            else if (!m_pause)
            {
                Move(text, timer - startDelay, perCharacterDelay);
                timer += Clock.FrameTime * speed;
                perCharacterDelay = MathF.Max(-clip.Length, perCharacterDelay + acceleration * Clock.FrameTime);
            }
            yield return null;
        }
        // A long frame may have skipped the end of the animation: every character still has to reach its final place.
        Move(text, float.MaxValue, 0);
        handle = null;
    }

    private void Move(Text text, float time, float perCharacterDelay)
    {
        var vertices = text.Vertices;
        if (isDirty)
        {
            cachedMeshInfo = vertices.ToArray();
            isDirty = false;
        }
        Order(text.CharacterCount);
        for (var place = 0; place < randomCache.Length; place++)
        {
            var first = randomCache[place] * 4;
            if (first >= vertices.Length)
                continue;
            var sample = (int)Math.Clamp((time - perCharacterDelay * place) * FrameRate, 0, matrixCache.Count - 1);
            var pivot = (cachedMeshInfo[first] + cachedMeshInfo[first + 2]) / 2;
            for (var corner = first; corner < first + 4; corner++)
                vertices[corner] = Vector3.Transform(cachedMeshInfo[corner] - pivot, matrixCache[sample]) + pivot;
        }
        text.PushVertices();
    }

    // Evaluating the clip for each character and frame would cost more than drawing the text.
    private void SampleClip(AnimationClip clip, float speed)
    {
        if (clip == m_lastClip && speed == m_lastPlaySpeed)
            return;
        (m_lastClip, m_lastPlaySpeed) = (clip, speed);
        matrixCache.Clear();
        var count = Math.Max(1, (int)MathF.Ceiling(FrameRate * clip.Length / speed));
        for (var i = 0; i < count; i++)
            matrixCache.Add(clip.PlaceOf("self", (float)i / count / clip.Length));
    }

    /// <summary>Extends the order in which characters start to a longer text. Existing characters keep their turn.</summary>
    private void Order(int count)
    {
        var known = randomCache.Length;
        if (count <= known)
            return;
        Array.Resize(ref randomCache, count);
        for (var i = known; i < count; i++)
            randomCache[i] = i;
        if (m_randomizeOrder)
            Random.Shared.Shuffle(randomCache.AsSpan(known));
    }
}
