using System.Runtime.InteropServices;

namespace Thornmaw.Lockstep;

/// <summary>
/// The state of a match at one tick: two blocks of plain memory that hold everything a tick can change. Derived frames
/// lay their records over the blocks.
/// </summary>
public abstract unsafe class FrameBase
{
    private readonly nuint _globalsSize;
    private readonly nuint _entitiesSize;

    /// <summary>Both blocks start as zeros.</summary>
    protected FrameBase(int globalsSize, int entitiesSize, int players)
    {
        _globalsSize = (nuint)globalsSize;
        _entitiesSize = (nuint)entitiesSize;
        GlobalsBlock = Allocate(_globalsSize);
        EntitiesBlock = Allocate(_entitiesSize);
        Inputs = new(players);
    }

    /// <summary>
    /// The memory lives as long as the object: views may still read a frame in the moment in which its match ends.
    /// </summary>
    ~FrameBase()
    {
        NativeMemory.AlignedFree(GlobalsBlock);
        NativeMemory.AlignedFree(EntitiesBlock);
    }

    /// <summary>The tick's number, from 1; 0 is the frame that the match starts from. The caller of the tick sets it.</summary>
    public int Number { get; set; }

    /// <summary>At least one input of this tick, or of one before it, was guessed.</summary>
    public bool IsPredicted => !IsVerified;

    /// <summary>Every input up to this tick is confirmed: the frame is final.</summary>
    public bool IsVerified { get; set; }

    /// <summary>The inputs that the tick is simulated with, by player index.</summary>
    public InputSet Inputs { get; }

    /// <summary>The newest event of the tick; <see cref="SimulationEvent.Next"/> leads from there to the older ones.</summary>
    public SimulationEvent? EventsHead { get; private set; }

    protected void* GlobalsBlock { get; }
    protected void* EntitiesBlock { get; }

    public ReadOnlySpan<byte> GetRawInput(int player) => Inputs[player];

    public void AddEvent(SimulationEvent raised)
    {
        raised.Next = EventsHead;
        EventsHead = raised;
    }

    /// <summary>Gives the tick's events back to their pools.</summary>
    public void ReleaseEvents()
    {
        while (EventsHead is { } released)
        {
            EventsHead = released.Next;
            released.Next = null;
            released.Release();
        }
    }

    /// <summary>Takes over the other frame's state, number and flags, but not its events.</summary>
    public void CopyFrom(FrameBase other)
    {
        NativeMemory.Copy(other.GlobalsBlock, GlobalsBlock, _globalsSize);
        NativeMemory.Copy(other.EntitiesBlock, EntitiesBlock, _entitiesSize);
        Number = other.Number;
        IsVerified = other.IsVerified;
        Inputs.CopyFrom(other.Inputs);
        OnCopied();
    }

    public ulong CalculateChecksum() =>
        Crc64.Compute(new(GlobalsBlock, (int)_globalsSize)) * 31
        + Crc64.Compute(new(EntitiesBlock, (int)_entitiesSize)) + 16337;

    /// <summary>Called after a copy, for derived frames to rebuild what they keep outside the two blocks.</summary>
    protected virtual void OnCopied() { }

    private static void* Allocate(nuint size)
    {
        var block = NativeMemory.AlignedAlloc(size, 64);
        NativeMemory.Clear(block, size);
        return block;
    }
}
