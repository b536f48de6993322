using Corvane.Bloomet;
using Corvane.Bloomet.Context;
using Corvane.Bloomet.Context.SceneService;
using Thornmaw.Engine;
using Thornmaw.Engine.Tests;
using Vexil.extensions.injector;

namespace Thornmaw.Client.Tests.Framework;

/// <summary>Tests that open the game's own scenes, with its own services.</summary>
public abstract class RunningGame : EngineTest
{
    private readonly string _folder = Path.Combine(Path.GetTempPath(), $"thornmaw-{Guid.NewGuid():N}");
    private readonly TestServer _server;

    protected RunningGame() => _server = GameFolders.Use(_folder);

    protected static IInjectionBinder Services => ((StandardContext)Bloomet.Instance.GetMainContext()!.Context!).InjectionBinder;

    protected static ISceneService SceneService => Services.GetInstance<ISceneService>();

    protected static WindowManager Windows => Services.GetInstance<WindowManager>();

    public override void Dispose()
    {
        base.Dispose();
        GameFolders.Remove(_folder, _server);
        GC.SuppressFinalize(this);
    }

    protected static void OpenMenu()
    {
        Scenes.Load("Menu");
        Step(4);
    }
}
