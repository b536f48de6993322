using System.Collections;
using Corvane.Bloomet.Context;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>
/// Wires the highlights of characters, and holds its context back until the match has left its setup, so that no view of the
/// context meets a half-made match. Views that are needed earlier must not be placed below it.
/// </summary>
public sealed class BrakkaLockstepContext : ContextPlugin
{
    private static unsafe GameState State => LockstepGame.Frame is { } frame ? frame.Global->GameController.State : GameState.Setup;

    public override Promise BindComponents(StandardContext context)
    {
        context.MediationBinder!.Bind<CharacterHighlightView>().To<CharacterHighlightMediator>();
        var started = new Promise("Match");
        StartRoutine(AwaitMatch());
        return started;

        IEnumerator AwaitMatch()
        {
            while (State == GameState.Setup)
                yield return null;
            started.Resolve();
        }
    }

    public override void UnbindComponents(StandardContext context) => context.MediationBinder!.Unbind<CharacterHighlightView>();
}
