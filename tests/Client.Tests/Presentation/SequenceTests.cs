using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests.Presentation;

/// <summary>Each step here leaves a copy of a mark at a point of the rig, so that what was played can be counted.</summary>
public sealed class SequenceTests
{
    private readonly SceneObject _mark;
    private readonly SceneObject _rig;
    private readonly SequenceController _controller;

    public SequenceTests()
    {
        GameLoop.Reset();
        _mark = new("Mark");
        _rig = new("Rig", null, active: false);
        var map = _rig.AddComponent<TargetMap>();
        for (var target = EffectTarget.LeftHand; target <= EffectTarget.RightHand; target++)
            map._targetList.Add(new() { EffectTarget = target, Transform = new SceneObject(target.ToString(), _rig.Transform).Transform });
        _controller = _rig.AddComponent<SequenceController>();
        _rig.SetActive(true);
    }

    [Theory]
    [InlineData(5, true, 1, 1)]
    [InlineData(6, true, 1, 1)]
    [InlineData(4, true, 0, 0)]
    [InlineData(4, false, 0, 1)]
    public void ASequenceGivesWayToAnEqualOrHigherPriority(int priority, bool clears, int forced, int played)
    {
        _controller.Play(Make(5, true, Mark(EffectTarget.LeftFoot, 1), Mark(EffectTarget.LeftHand, 2, force: true)), _rig, null);
        Pass(0.1f);
        _controller.Play(Make(priority, clears, Mark(EffectTarget.RightHand, 0)), _rig, null);
        Assert.Equal(forced, Count(EffectTarget.LeftHand));
        Pass(0.1f);
        Assert.Equal(played, Count(EffectTarget.RightHand));
        // The step without force is made only where the first sequence went on.
        Pass(2.5f);
        Assert.Equal(1 - forced, Count(EffectTarget.LeftFoot));
        Assert.Equal(1, Count(EffectTarget.LeftHand));
    }

    [Theory]
    [InlineData(2, 3)]
    [InlineData(0, 1)]
    [InlineData(-1, 1)]
    public void ALoopRunsOnceMoreThanItRepeats(int repeats, int expected)
    {
        _controller.Play(Make(0, true, Loop(SequenceType.BeginLoop, repeats), Mark(EffectTarget.LeftHand, 0),
            Loop(SequenceType.EndLoop, 0), Mark(EffectTarget.RightHand, 0)), _rig, null);
        Pass(1);
        Assert.Equal((expected, 1), (Count(EffectTarget.LeftHand), Count(EffectTarget.RightHand)));
    }

    [Fact]
    public void ASequenceThatBeginsAnewLeavesItsFirstStepOut()
    {
        _controller.Play(Make(0, true, Mark(EffectTarget.LeftHand, 0), Mark(EffectTarget.RightHand, 0.2f),
            new() { Time = 0.5f, SequenceType = SequenceType.EndOfSequence, Bool = true }), _rig, null);
        Pass(1.4f);
        Assert.Equal((1, 3), (Count(EffectTarget.LeftHand), Count(EffectTarget.RightHand)));
        _rig.SetActive(false);
        _rig.SetActive(true);
        Pass(1);
        Assert.Equal(3, Count(EffectTarget.RightHand));
    }

    private static Sequence Make(int priority, bool clears, params SequenceData[] steps) =>
        new() { InterruptPriority = (InterruptPriority)priority, ClearOtherSequences = clears, SequenceData = [.. steps] };

    private static SequenceData Loop(SequenceType type, int repeats) => new() { SequenceType = type, String = "loop", Int = repeats };

    private SequenceData Mark(EffectTarget target, float time, bool force = false) =>
        new() { Time = time, SequenceType = SequenceType.AttachPrefab, Target = target, Object = _mark, ForceExecute = force };

    private int Count(EffectTarget target) => _rig.GetComponent<TargetMap>()!.Targets[target].Children.Count;

    private static void Pass(float seconds)
    {
        for (var passed = 0f; passed < seconds - 0.001f; passed += 1 / 60f)
            GameLoop.Step(1 / 60f);
    }
}
