using Thornmaw.Engine;
using Thornmaw.Lockstep;

namespace Thornmaw.Client;

/// <summary>A hero's picture at the top of the screen, with its health or the time until it comes back.</summary>
public sealed class MatchInfoPortrait : Behaviour
{
    public void SetTimer(int seconds) { }
    public void UpdateHealth(FP health, FP maximum) { }
    public void SetVisible(bool visible) { }
}
