using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Prepares the simulation and its content when the program starts.</summary>
public sealed class LockstepStartupInitializer : Behaviour
{
    protected override void OnCreated()
    {
        LockstepRunner.Init(force: false);
        MatchContent.Prepare();
    }
}
