using Thornmaw.Engine;

namespace Thornmaw.Client.DevScenes;

/// <summary>Logs a new GUID when it starts.</summary>
public sealed class TestGUID : Behaviour
{
    protected override void OnFirstFrame() => Log.Information(Guid.NewGuid().ToString());
}
