namespace Thornmaw.Simulation;

/// <summary>A hash over values that is the same in every process.</summary>
internal struct ValueHash
{
    public int Value { get; private set; }

    public void Add(int value) => Value = unchecked(Value * 17 + value);

    public void Add(bool value) => Add(value ? 1 : 0);

    public void Add(string? text) => Add(RuntimeConfig.StringHashCode(text));
}
