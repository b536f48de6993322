using Corvane.Bloomet;
using Corvane.Bloomet.Context;
using Corvane.Bloomet.Context.SceneService;
using Thornmaw.Engine;
using Scene = Corvane.Bloomet.Context.SceneService.Scene;

namespace Thornmaw.Client;

/// <summary>The root of the menu. Hands the window manager the canvas on which the menu's windows open.</summary>
public sealed class LobbyScene : Scene
{
    private const string FirstWindow = "MainLobby";

    /// <summary>What windows are put into.</summary>
    public Transform? WindowParent;

    /// <summary>Goes back to the menu, in place of all that is open. Once the program runs, only the service gets a scene loaded.</summary>
    public static Promise<Scene> Return() =>
        Bloomet.Instance.GetService<ISceneService>().InstantiateScene("Menu", activator: static (name, _) => Scenes.Load(name));

    public override void Loaded()
    {
        base.Loaded();
        var windows = Bloomet.Instance.GetService<WindowManager>();
        windows.SetCanvasTransform(WindowParent);
        OpenFirstScreen(windows);
        EventSystem.Current?.Select(EventSystem.Current.FirstSelected);
    }

    /// <summary>Wired to the button.</summary>
    public void Quit() => Application.Quit();

    /// <summary>Where the menu goes on once it is there.</summary>
    private static void OpenFirstScreen(WindowManager windows) => windows.WindowShow(FirstWindow);
}
