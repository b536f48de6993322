namespace Thornmaw.Client;

/// <summary>One of several sources of a value. Whoever needs it asks them in turn and takes the first that has one.</summary>
public interface IConsumableInput<T>
{
    bool TryConsumeInput(out T value);
}
