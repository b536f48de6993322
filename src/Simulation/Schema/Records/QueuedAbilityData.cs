using System.Runtime.InteropServices;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>An ability that waits for its target to come into range.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct QueuedAbilityData
{
    public int AbilityNum;
    public AssetRefAbilityData _Ref;
    public FP TargetRange;

    public AbilityData? Ref
    {
        readonly get => _Ref.Asset;
        set => _Ref.Asset = value;
    }
}
