using Thornmaw.Engine;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>The buttons of the rejoin screen, and what its prompt says while the server is out of reach.</summary>
public sealed class RejoinScreenView : View
{
    public Button RejoinConfirmButton = null!;
    public Button RejoinCloseButton = null!;
    public Button RejoinFailedConfirmButton = null!;
    public SceneObject ServerSilence = null!;
}
