using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Colours the lettering and icon of a tab, so that they can be read on its bright mark too.</summary>
public sealed class ToggleColors : Behaviour
{
    public List<Graphic> Graphics = [];
    public Color On = Color.Black;
    public Color Off = Color.White;

    private Toggle? _toggle;

    protected override void OnCreated() => _toggle = GetComponent<Toggle>();

    // Toggles are also set without their event.
    protected override void OnLateFrame()
    {
        foreach (var graphic in Graphics)
            graphic.Color = _toggle is { IsOn: true } ? On : Off;
    }
}
