using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Whether screens keep clear of a notch and of the system's home indicator.</summary>
public sealed class SettingsScreenState
{
    /// <summary>Raised after every assignment of <see cref="NotchState"/>, also of the value that it had.</summary>
    public BrakkaAction OnScreenState { get; } = new();

    public bool NotchState
    {
        get;
        set
        {
            field = value;
            OnScreenState.Invoke();
        }
    }
}
