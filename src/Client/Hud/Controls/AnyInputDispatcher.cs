using Thornmaw.Engine;
using ZindleTools.Events;

namespace Thornmaw.Client;

/// <summary>Raises an event in every frame in which any key, button or stick is held.</summary>
public sealed class AnyInputDispatcher : InputDispatcherBase
{
    [Stored] private string[] m_axisInputNames = [];

    [Stored] public ActionEvent OnAnyInput { get; } = new();

    protected override void OnFrame()
    {
        if (Devices.AnyHeld || Array.Exists(m_axisInputNames, static name => name != "" && MathF.Abs(Devices.Axis(name)) > 0.001f))
            OnAnyInput.Invoke();
    }
}
