using System.Collections;
using System.Numerics;
using Corvane.Colors;
using Thornmaw.Engine;
using Thornmaw.Engine.Tests;
using Xunit;
using ZindleTools.Utilities;

namespace Thornmaw.Zindle.Tests.Utilities;

public sealed class UtilityTests : EngineTest
{
    [Fact]
    public void AComponentIsLookedUpAgainOnlyWhenItIsGone()
    {
        var owner = new SceneObject("owner");
        Script? cache = null;
        Assert.Null(owner.GetComponent(ref cache));
        var first = owner.RequireComponent(ref cache);
        Assert.Same(first, owner.RequireComponent(ref cache));

        var second = owner.AddComponent<Script>();
        Assert.Same(first, second.GetComponent(ref cache));
        first!.Destroy();
        Assert.Same(second, owner.GetComponent(ref cache));

        owner.Destroy();
        Assert.Null(owner.GetComponent(ref cache));
        Assert.False(owner.HasComponent(ref cache));
    }

    [Fact]
    public void ARoutineCanReplaceItselfInItsFirstStep()
    {
        var script = new SceneObject("owner").AddComponent<Script>();
        Routine? handle = null;
        var steps = new List<string>();
        script.RestartCoroutine(Steps("old", replaces: true), ref handle);
        GameLoop.Step(0.1f);
        script.TryStopCoroutine(ref handle);
        GameLoop.Step(0.1f);
        Assert.Equal(["old", "new", "new"], steps);

        script.Enabled = false;
        Assert.Same(script, script.StartCoroutine(Steps("never"), ref handle));
        Assert.Null(handle);

        IEnumerator Steps(string name, bool replaces = false)
        {
            while (true)
            {
                steps.Add(name);
                if (replaces)
                    script.RestartCoroutine(Steps("new"), ref handle);
                yield return null;
            }
        }
    }

    [Fact]
    public void ColoursAreReadWithAndWithoutMarks()
    {
        Assert.Equal(new Color(1, 0, 0, 128 / 255f), Colors.HexToColor("#FF000080"));
        Assert.Equal(new Color(0, 1, 0), Colors.HexToColor("0x00ff00"));
        Assert.Throws<FormatException>(() => Colors.HexToColor("#GG0000"));
        Assert.Throws<ArgumentException>(() => Colors.HexToColor("#FFF"));
    }

    [Fact]
    public void PromisesWithoutTheirValuesSettleTheSameWay()
    {
        var good = new Promise<int>();
        var bad = new Promise<int>();
        var (goodEnd, badEnd) = (good.Demphen(), bad.Demphen());
        good.Resolve(1);
        bad.Reject(new TimeoutException());
        Assert.Equal(PromiseState.Resolved, goodEnd.State);
        Assert.IsType<TimeoutException>(badEnd.Error);
    }

    [Fact]
    public void ANullVectorIsNoRotation()
    {
        Assert.Equal(Quaternion.Identity, Vector4.Zero.ToQuaternion());
        Assert.Equal(Quaternion.Identity, new Vector4(0, 0, 0, 3).ToQuaternion());
    }

    private sealed class Script : Behaviour;
}
