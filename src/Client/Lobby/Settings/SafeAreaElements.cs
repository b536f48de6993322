using System.Numerics;
using Thornmaw.Engine;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>A spacer in a layout that claims its room only with the notch setting on, or only with it off.</summary>
public abstract class SafeAreaElement : View, ILayoutElement
{
    public bool whenNotched = true;

    [Stored] private int m_LayoutPriority = 1;

    private bool _hadNotch = Devices.HasNotch;

    [Inject] public SettingsScreenState? SettingsScreenState { get; set; }

    public bool HasNotch => SettingsScreenState is { NotchState: true };

    public float MinWidth { get; private set; } = -1;
    public float MinHeight { get; private set; } = -1;
    public float PreferredWidth => -1;
    public float PreferredHeight => -1;
    public float FlexibleWidth => -1;
    public float FlexibleHeight => -1;
    public int LayoutPriority => m_LayoutPriority;

    protected abstract Vector2 Room { get; }

    public void CalculateLayoutInputHorizontal() => MinWidth = HasNotch == whenNotched ? Room.X : -1;

    public void CalculateLayoutInputVertical() => MinHeight = HasNotch == whenNotched ? Room.Y : -1;

    protected override void OnInjected()
    {
        Listen(SettingsScreenState!.OnScreenState, RebuildLayout, Until.Destroyed);
        RebuildLayout();
    }

    // Checked in every frame: on a laptop with a notch, the game has to avoid it only in full screen.
    protected override void OnFrame()
    {
        if (_hadNotch == Devices.HasNotch)
            return;
        _hadNotch = Devices.HasNotch;
        SettingsScreenState?.NotchState = IOSNotchToggle.StoredValue;
    }

    protected override void OnEnabled()
    {
        RebuildLayout();
        base.OnEnabled();
    }

    protected override void OnDisabled()
    {
        RebuildLayout();
        base.OnDisabled();
    }

    protected override void OnParentChanging() => RebuildLayout();

    protected override void OnParentChanged() => RebuildLayout();

    private void RebuildLayout()
    {
        if (IsActiveAndEnabled && Transform is RectTransform rectangle)
            LayoutRebuilder.Mark(rectangle);
    }
}

/// <summary>The narrow, tall room beside a notch.</summary>
public sealed class NotchLayoutElement : SafeAreaElement
{
    protected override Vector2 Room => new(90, 627);
}

/// <summary>The wide, low room of the system's home indicator.</summary>
public sealed class OSHandleLayoutElement : SafeAreaElement
{
    protected override Vector2 Room => new(Devices.ScreenSize.X - 204, 63);
}
