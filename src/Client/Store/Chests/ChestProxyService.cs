using System.Collections;
using Thornmaw.Engine;
using Thornmaw.Services;
using ZindleTools.Collections;

namespace Thornmaw.Client;

/// <summary>The chest models by the names of their rarities.</summary>
[Storable]
public sealed class AnimatorDictionary : SerializableDictionary<string, Animator>;

/// <summary>Drives the chest models, one at a time, and hands rewards to the overlay.</summary>
public sealed class ChestProxyService(AnimatorDictionary chestMap) : IChestAnimator, IChestScreenHoster, IChestScreenService
{
    private const float LeastSecondsLeft = 0.01f;

    private static readonly int Open = Animator.Hash("OpenChest");
    private static readonly int OpenAtOnce = Animator.Hash("OpenedSkip");
    private static readonly int Close = Animator.Hash("CloseChest");
    private static readonly int Land = Animator.Hash("Land");
    private static readonly int OffScreen = Animator.Hash("OffScreen");
    private static readonly int[] Triggers = [Open, OpenAtOnce, Close, Land, OffScreen];

    private Animator? _current;

    public ChestRewardMediator? ChestRewardMediator { get; set; }

    public void DisplayRewards(List<ChestReward>? rewards) => ChestRewardMediator.OrNothing()?.OnChestRewardRecieved(rewards);

    public void DisplayRewards(IEnumerable<ChestRewardItemData>? rewards) => ChestRewardMediator.OrNothing()?.OnChestRewardRecieved(rewards);

    public Animator? GetCurrentChestAnimator() => _current.OrNothing();

    public IEnumerator ShowChest(ChestRarity chest)
    {
        HideChest();
        chestMap.TryGetValue(chest.ToString(), out _current);
        Log.Information($"currentChest = {_current?.Name}");
        return Fire(OffScreen);
    }

    public void HideChest()
    {
        if (_current.IsAlive())
        {
            ResetTriggers(_current);
            _current.SceneObject.SetActive(false);
        }
        _current = null;
    }

    public IEnumerator LandChest() => Fire(Land);

    public IEnumerator OpenChest(bool open, bool animate) => Fire(!open ? Close : animate ? Open : OpenAtOnce);

    public IEnumerator ResetChest() => Fire(OffScreen);

    private IEnumerator Fire(int trigger)
    {
        if (_current.IsAlive())
        {
            _current.SceneObject.SetActive(true);
            ResetTriggers(_current);
            _current.SetTrigger(trigger);

            // Steps the animator once, because one that has never run takes its triggers only in its first step.
            _current.Step(0);
        }
        return WaitForClip();
    }

    private IEnumerator WaitForClip()
    {
        while (IsPlayingClip())
            yield return null;
    }

    private bool IsPlayingClip()
    {
        if (_current is not { IsActiveAndEnabled: true })
            return false;
        var state = _current.GetState();
        return state.Loops || state.Length * (1 - state.NormalizedTime) > LeastSecondsLeft;
    }

    private static void ResetTriggers(Animator chest)
    {
        foreach (var trigger in Triggers)
            chest.ResetTrigger(trigger);
    }
}
