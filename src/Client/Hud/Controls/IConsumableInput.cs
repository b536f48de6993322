namespace Thornmaw.Client;

/// <summary>One of several sources of a value. They are asked in turn, and the first that has a value is used.</summary>
public interface IConsumableInput<T>
{
    bool TryConsumeInput(out T value);
}
