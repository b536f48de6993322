namespace Thornmaw.Client;

/// <summary>Gives the map one size while it is open, its "on" state, and another while it is closed.</summary>
public sealed class MinimapLayoutElement : ConditionalLayoutElement
{
    public bool IsOpen
    {
        get => IsOn;
        set => SetActive(value);
    }
}
