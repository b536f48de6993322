using System.Collections;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Leaves its object behind where it stands at the end of its first frame.</summary>
public sealed class DetachAfterUpdate : Behaviour
{
    protected override void OnFirstFrame() => StartRoutine(Detach());

    private IEnumerator Detach()
    {
        yield return Wait.EndOfFrame;
        Transform.SetParent(null);
    }
}
