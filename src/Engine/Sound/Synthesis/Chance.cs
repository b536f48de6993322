namespace Thornmaw.Engine;

/// <summary>Random numbers that are the same every time a file is read.</summary>
internal sealed class Chance(uint seed)
{
    private uint _state = seed * 2654435761 | 1;

    /// <summary>From 0 to 1.</summary>
    public float Next()
    {
        _state ^= _state << 13;
        _state ^= _state >> 17;
        _state ^= _state << 5;
        return (_state >> 8) / 16_777_216f;
    }
}
