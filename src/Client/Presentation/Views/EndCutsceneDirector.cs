using System.Collections;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using ZindleTools.Utilities;

namespace Thornmaw.Client;

/// <summary>Ends a match on the screen: a wipe, a breath, then victory or defeat.</summary>
public sealed class EndCutsceneDirector : Behaviour
{
    private static readonly int ScreenWipe = Animator.Hash("ScreenWipe");
    private static readonly int ResetTrigger = Animator.Hash("Reset");
    private static readonly int Win = Animator.Hash("Win");
    private static readonly int Lose = Animator.Hash("Lose");

    [Stored] private float m_wipeDuration = 0.6f;
    [Stored] private float m_tensionDuration = 0.5f;
    [Stored] private float m_loopDuration = 2;

    private Animator? m_animator;
    private Routine? m_handle;

    private Animator Overlay => m_animator ??= GetComponent<Animator>()!;

    /// <summary>Wired to the end of the match.</summary>
    public void HandleGameEnded(EventOnGameEnded ended) =>
        this.RestartCoroutine(Play(ended.WinningTeam == ViewHelper.localTeam ? Win : Lose), ref m_handle);

    public void Reset()
    {
        Overlay.SetFloat(ScreenWipe, 0);
        Trigger(ResetTrigger);
    }

    private IEnumerator Play(int result)
    {
        Reset();
        for (var timer = 0f; timer < m_wipeDuration; timer += Clock.SmoothFrameTime)
        {
            Overlay.SetFloat(ScreenWipe, Math.Clamp(timer / m_wipeDuration, 0, 1));
            yield return null;
        }
        Overlay.SetFloat(ScreenWipe, 1);
        for (var timer = 0f; timer < m_tensionDuration; timer += Clock.SmoothFrameTime)
            yield return null;
        Trigger(result);
        for (var timer = 0f; timer < m_loopDuration; timer += Clock.SmoothFrameTime)
            yield return null;
        Reset();
    }

    private void Trigger(int trigger)
    {
        Overlay.ResetTrigger(trigger);
        Overlay.SetTrigger(trigger);
    }
}
