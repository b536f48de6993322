using System.Collections;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>For finding out what drawing costs: switches it off, kind after kind, until only the frame counter is left.</summary>
public sealed class TurnOffAllRenderers : Behaviour
{
    /// <summary>Graphics that stay on.</summary>
    public Graphic[] fps = [];

    protected override void OnFirstFrame() => StartRoutine(TurnOffInSteps());

    private static void TurnOff<T>() where T : Behaviour => Objects.FindAll<T>().ForEach(static drawn => drawn.Enabled = false);

    private IEnumerator TurnOffInSteps()
    {
        yield return Wait.Seconds(15);
        TurnOff<Renderer>();
        // Again, because a match goes on creating new ones.
        yield return Wait.Seconds(10);
        TurnOff<MeshRenderer>();
        yield return Wait.Seconds(10);
        TurnOff<SkinnedMeshRenderer>();
        yield return Wait.Seconds(10);
        TurnOff<Graphic>();
        foreach (var kept in fps)
            kept.Enabled = true;
    }
}
