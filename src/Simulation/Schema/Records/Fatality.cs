using System.Runtime.InteropServices;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A fatality in progress.</summary>
[EntityRecord(8, Plural = "Fatalities", HashSeed = 53)]
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public partial struct Fatality
{
    public Entity _entity;
    public Transform2D Transform2D;
    public EntityRef Sender;
    public EntityRefContainer Target;
    public AssetRefFatalityData _FatalityData;

    /// <summary>Seconds left.</summary>
    public FP Timer;

    public bool HasTriggered;

    public FatalityData FatalityData
    {
        readonly get => _FatalityData.Asset!;
        set => _FatalityData.Asset = value;
    }
}
