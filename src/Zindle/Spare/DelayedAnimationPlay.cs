using System.Collections;
using Thornmaw.Engine;

namespace Thornmaw;

/// <summary>Hides another object and shows it after a while, so that what it plays starts then.</summary>
public sealed class DelayedAnimationPlay : Behaviour
{
    public float delay = 1;
    public SceneObject? objToTurnOn;

    protected override void OnCreated()
    {
        objToTurnOn.OrNothing()?.SetActive(false);
        StartRoutine(Show());
    }

    private IEnumerator Show()
    {
        yield return Wait.Seconds(delay);
        objToTurnOn.OrNothing()?.SetActive(true);
    }
}
