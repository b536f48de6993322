namespace Thornmaw.Simulation;

/// <summary>A hash over values that is the same in every process, unlike the hashes of the runtime's own strings.</summary>
internal struct ValueHash
{
    public int Value { get; private set; }

    public void Add(int value) => Value = unchecked(Value * 17 + value);

    public void Add(bool value) => Add(value ? 1 : 0);

    public void Add(string? text)
    {
        var hash = 0;
        foreach (var letter in text ?? "")
            hash = unchecked(hash * 31 + letter);
        Add(hash);
    }
}
