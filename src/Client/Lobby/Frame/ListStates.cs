using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Says why a list shows no rows: it is empty, it waits for the server, or it could not be fetched.</summary>
public sealed class ListStates : Behaviour
{
    public SceneObject? Empty;
    public SceneObject? Waiting;
    public SceneObject? Failed;

    /// <summary>Shown with the failure. The list's owner listens to it.</summary>
    public Button? RetryButton;

    /// <summary>The list has arrived, with so many rows.</summary>
    public void ShowCount(int count) => Show(count == 0 ? Empty : null);

    public void ShowWaiting() => Show(Waiting);

    public void ShowFailed() => Show(Failed);

    private void Show(SceneObject? notice)
    {
        foreach (var each in (ReadOnlySpan<SceneObject?>)[Empty, Waiting, Failed])
            each?.SetActive(each == notice);
    }
}
