using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The window that the lobby opens for a battle: the clearing in which the pre-match screen stands.</summary>
public sealed class MatchMakingView : WindowView
{
    public SceneObject Background = null!;
}
