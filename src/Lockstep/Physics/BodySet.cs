using System.Numerics;
using System.Runtime.CompilerServices;

namespace Thornmaw.Lockstep;

/// <summary>A set of body slots that is walked in the order of the slots.</summary>
internal struct BodySet
{
    public const int Capacity = 256;

    private Words _words;

    public void Add(int slot) => _words[slot >> 6] |= 1UL << (slot & 63);
    public void Remove(int slot) => _words[slot >> 6] &= ~(1UL << (slot & 63));

    public readonly Walk GetEnumerator() => new(this);

    [InlineArray(Capacity / 64)]
    private struct Words
    {
        private ulong _word;
    }

    public struct Walk
    {
        private readonly Words _words;
        private ulong _rest;
        private int _word;

        internal Walk(in BodySet set)
        {
            _words = set._words;
            _rest = _words[0];
        }

        public int Current { get; private set; }

        public bool MoveNext()
        {
            while (_rest == 0)
            {
                if (++_word == Capacity / 64)
                    return false;
                _rest = _words[_word];
            }
            Current = (_word << 6) + BitOperations.TrailingZeroCount(_rest);
            _rest &= _rest - 1;
            return true;
        }
    }
}
