using Thornmaw.Engine;

namespace Thornmaw;

/// <summary>Tells a pop-up that somebody has pressed beside it: the press selected nothing of it.</summary>
public sealed class ClickOutsideToClose : Behaviour
{
    public EngineEvent onClose = new();

    public bool ClickingSelfOrChild()
    {
        if (EventSystem.Current?.SelectedObject is not { ActiveInHierarchy: true, RectTransform: { } selected })
            return false;
        for (Transform? node = selected; node is not null; node = node.Parent)
            if (node == Transform)
                return true;
        return false;
    }

    protected override void OnFrame()
    {
        if ((Devices.MouseDown(0) || Devices.MouseDown(1) || Devices.MouseDown(2)) && !ClickingSelfOrChild())
            onClose.Invoke();
    }
}
