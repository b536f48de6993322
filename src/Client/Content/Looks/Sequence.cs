using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>A script of timed steps that a character's rig plays: movements, sounds and effects.</summary>
public sealed class Sequence : DataAsset
{
    public SequenceChannel SequenceChannel;

    /// <summary>Whether it may interrupt other sequences on its channel. Otherwise it plays beside them.</summary>
    public bool ClearOtherSequences = true;

    public InterruptPriority InterruptPriority;
    public List<SequenceData> SequenceData = [];
}

/// <summary>One step of a sequence.</summary>
[Storable]
public sealed class SequenceData
{
    /// <summary>Seconds since the beginning.</summary>
    public float Time;

    public SequenceType SequenceType;

    /// <summary>Whether the step is executed even when the sequence is interrupted before it.</summary>
    public bool ForceExecute;

    public EffectTarget Target;

    /// <summary>A sound, or the template of an effect.</summary>
    public EngineObject? Object;

    public EngineObject[] Objects = [];
    public int Int = -1;
    public float Float;
    public string String = "";
    public bool Bool;
}

public enum SequenceChannel
{
    Control = 0,
    Effects = 1,
    FootSteps = 2,
}

public enum InterruptPriority
{
    Zero, One, Two, Three, Four, Five, Six, Seven, Eight, Nine, Ten,
}

/// <summary>What a step does.</summary>
public enum SequenceType
{
    SetTrigger = 0,
    SetBool = 1,
    SetActive = 2,
    PlaySound = 3,
    PlayRandomSound = 4,
    DispatchEvent = 5,
    AttachPrefab = 6,
    SpawnPrefabAtTarget = 7,
    AttachToTarget = 8,
    EndOfSequence = 9,
    BeginLoop = 10,
    EndLoop = 11,
    SetTriggerBasedOnOtherCharacterType = 12,
    PlayLocalSound = 13,
    HapticResponse = 14,
    GlobalHapticResponse = 15,
}
