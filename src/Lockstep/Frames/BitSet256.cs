using System.Runtime.CompilerServices;

namespace Thornmaw.Lockstep;

/// <summary>256 flags inside a frame.</summary>
[InlineArray(8)]
public struct BitSet256
{
    private uint _word;

    public void Set(int bit) => this[bit / 32] |= 1u << (bit % 32);
    public void Clear(int bit) => this[bit / 32] &= ~(1u << (bit % 32));
    public readonly bool IsSet(int bit) => (this[bit / 32] & 1u << (bit % 32)) != 0;
}
