using Thornmaw.Engine;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>Shows the 3D chest on a screen. The chest's camera runs only while such a picture is active.</summary>
public sealed class ChestPicture : View
{
    public CameraImage image = null!;

    [Inject(ChestCameraContext.CameraName)] public Camera? ChestCamera { get; set; }

    protected override void OnInjected() => image.Camera = ChestCamera;

    // Without a target the camera would paint over the window.
    protected override void OnLateFrame()
    {
        if (ChestCamera.IsAlive())
            ChestCamera.Enabled = ChestCamera.Target is not null;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (ChestCamera.IsAlive())
            ChestCamera.Enabled = false;
    }
}
