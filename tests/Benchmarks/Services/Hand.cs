using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Benchmarks.Services;

/// <summary>Walks about and uses an ability now and then, so that the referee has a match to play.</summary>
internal sealed class Hand
{
    private readonly int _start = Random.Shared.Next(1000);
    private int _ticks;

    public void Write(byte[] input)
    {
        var step = _ticks++ + _start;
        var angle = step / 30 * FP.One / 3;
        Input.Write(input, new()
        {
            Movement = new(FPMath.Cos(angle), FPMath.Sin(angle)),
            AbilityAim = new(1, 0),
            Ability1 = step % 90 < 10,
            UpgradeInput = new() { Upgrade = step % 90 == 45, AbilityNum = 1 },
        });
    }
}
