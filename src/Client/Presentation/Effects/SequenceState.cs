using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>How often the steps between a BeginLoop and its EndLoop are still repeated.</summary>
internal struct LoopInfo
{
    public int Count;

    /// <summary>The index of the BeginLoop.</summary>
    public int Index;
}

/// <summary>A sequence that runs on a rig. The objects are pooled, because rigs begin several sequences a second.</summary>
internal sealed class SequenceState
{
    private static readonly Stack<SequenceState> Spare = new();

    private readonly Dictionary<string, LoopInfo> LoopCount = [];
    private double _start;
    private long _lastFrame;

    public Sequence? Sequence { get; private set; }
    public SceneObject Self { get; private set; } = null!;
    public SceneObject? Other { get; private set; }

    /// <summary>The step that comes next.</summary>
    public int CurrentSequenceData { get; private set; }

    // Frame times add up with rounding errors, which must not delay a step by a frame.
    public bool IsDue =>
        CurrentSequenceData < Sequence!.SequenceData.Count
        && _lastFrame != Clock.FrameCount
        && Clock.Now >= _start + Sequence.SequenceData[CurrentSequenceData].Time - 1e-5;

    public static SequenceState Begin(Sequence sequence, SceneObject self, SceneObject? other)
    {
        var state = Spare.TryPop(out var spare) ? spare : new();
        (state.Sequence, state.Self, state.Other, state.CurrentSequenceData) = (sequence, self, other, 0);
        (state._start, state._lastFrame) = (Clock.Now, Clock.FrameCount);
        return state;
    }

    public void End()
    {
        (Sequence, Self, Other) = (null, null!, null);
        LoopCount.Clear();
        Spare.Push(this);
    }

    public void EnterLoop(SequenceData step)
    {
        if (step.SequenceType == SequenceType.BeginLoop)
            LoopCount.TryAdd(step.String, new() { Count = step.Int, Index = CurrentSequenceData });
    }

    /// <summary>Moves on after a step was carried out; false at the end.</summary>
    public bool GoOn(SequenceData step)
    {
        _lastFrame = Clock.FrameCount;
        if (step.SequenceType == SequenceType.EndLoop)
            EndLoop(step.String);
        else if (step is { SequenceType: SequenceType.EndOfSequence, Bool: true })
        {
            (CurrentSequenceData, _start) = (0, Clock.Now);
            LoopCount.Clear();
        }
        return ++CurrentSequenceData < Sequence!.SequenceData.Count;
    }

    private void EndLoop(string name)
    {
        if (!LoopCount.TryGetValue(name, out var loop))
            Log.Warning($"EndLoop({name}) needs an associated BeginLoop");
        else if (loop.Count <= 0)
            LoopCount.Remove(name);
        else
        {
            LoopCount[name] = loop with { Count = loop.Count - 1 };
            CurrentSequenceData = loop.Index;
        }
    }
}
