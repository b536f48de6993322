using System.Collections;
using Thornmaw.Client;
using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.UI;

/// <summary>Shows progress on challenges while the match runs: one at a time, and not too often.</summary>
public sealed class ChallengeProgressWidgetMediator : Mediator
{
    private const float ShownSeconds = 3;

    /// <summary>The first one is on the screen.</summary>
    private readonly Queue<ChallengeProgress> queuedProgresses = new();

    private double cooldownTimestamp;

    [Inject] public ChallengeProgressWidgetView View { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public TitleData TitleData { get; set; } = null!;

    protected override void OnRegister() => Listen(PlayerAccountData.OnChallengeProgressChanged, OnChallengeProgressChange, Until.Destroyed);

    private void OnChallengeProgressChange(ChallengeProgress progress)
    {
        if (FindChallenge(progress) is not { } challenge || !IsActiveAndEnabled)
            return;
        if (queuedProgresses.TryPeek(out var shown) && FindChallenge(shown) == challenge)
        {
            SetDisplayContent(progress);
            return;
        }
        if (Clock.Now < cooldownTimestamp || shown != null && !View.queueProgressTicks)
            return;
        cooldownTimestamp = Clock.Now + View.cooldown;
        queuedProgresses.Enqueue(progress);
        if (shown == null)
            StartRoutine(ShowQueue());
    }

    private IEnumerator ShowQueue()
    {
        while (queuedProgresses.TryPeek(out var progress))
        {
            SetDisplayContent(progress);
            while (CharacterView.GetLockstepGameState() != GameState.Running)
                yield return null;
            yield return Play(View.ShowWidgetAnimationClip, View.ShowAudioClip);
            yield return Wait.Seconds(ShownSeconds);
            yield return Play(View.HideWidgetAnimationClip, View.HideAudioClip);
            queuedProgresses.Dequeue();
        }
    }

    private IEnumerator Play(string clip, AudioClip? sound)
    {
        if (sound != null)
            View.audioSource?.PlayOneShot(sound);
        View.WidgetAnimator.Play(clip);
        while (View.WidgetAnimator.IsPlaying)
            yield return null;
    }

    private void SetDisplayContent(ChallengeProgress progress)
    {
        if (FindChallenge(progress) is not { } challenge)
            return;
        View.challengeTitleText.Value = challenge.ChallengeDescription;
        View.challengeProgressText.Value = $"{progress.Amount}/{challenge.KeyMax}";
        (View.challengeProgressSlider.MaxValue, View.challengeProgressSlider.Value) = (challenge.KeyMax, progress.Amount);
    }

    private Challenge? FindChallenge(ChallengeProgress progress) => TitleData.Challenges.FirstOrDefault(challenge =>
        challenge.Key == progress.Key && challenge.Type == progress.Type && challenge.Week == progress.Week && challenge.Season == progress.Season);
}
