using Corvane.Bloomet;
using Corvane.Bloomet.Context;
using Corvane.Bloomet.Context.SceneService;
using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client.Tests.Framework;

/// <summary>Tests that open the game's own scenes, with its own services.</summary>
public abstract class RunningGame : OnlineGame
{
    protected static IInjectionBinder Services => ((StandardContext)Bloomet.Instance.GetMainContext()!.Context!).InjectionBinder;

    protected static ISceneService SceneService => Services.GetInstance<ISceneService>();

    protected static void OpenMenu()
    {
        Scenes.Load("Menu");
        Step(4);
    }
}
