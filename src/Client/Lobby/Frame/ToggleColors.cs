using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Colours the label and icon of a tab, which must stay readable on the bright background of a selected one.</summary>
public sealed class ToggleColors : Behaviour
{
    public List<Graphic> Graphics = [];
    public Color On = Color.Black;
    public Color Off = Color.White;

    private Toggle? _toggle;

    protected override void OnCreated() => _toggle = GetComponent<Toggle>();

    // Checked in every frame, because a toggle can be set without raising its event.
    protected override void OnLateFrame()
    {
        foreach (var graphic in Graphics)
            graphic.Color = _toggle is { IsOn: true } ? On : Off;
    }
}
