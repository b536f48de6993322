using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Thornmaw.Lockstep;

/// <summary>How bodies move and which layers meet, inside a frame.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct PhysicsSettings
{
    public const int LayerCount = 32;

    public FPVector2 Gravity;

    /// <summary>How often bodies in a crowd are pushed apart in one step.</summary>
    public int SolverIterations;

    /// <summary>Into how many equal parts a tick is cut.</summary>
    public int Substeps;

    /// <summary>For each layer, the mask of the layers that it meets.</summary>
    public LayerRows Layers;

    // An int rather than a bool, so that no padding takes part in the frame's checksum.
    private int _staticEvents;

    /// <summary>Whether triggers report static colliders too.</summary>
    public bool RaiseCollisionEventsForStatics
    {
        readonly get => _staticEvents != 0;
        set => _staticEvents = value ? 1 : 0;
    }

    public static PhysicsSettings Default => new() { SolverIterations = 4, Substeps = 1, RaiseCollisionEventsForStatics = true };

    public void SetMeeting(int layerA, int layerB, bool meet)
    {
        if (meet)
        {
            Layers[layerA] |= 1 << layerB;
            Layers[layerB] |= 1 << layerA;
        }
        else
        {
            Layers[layerA] &= ~(1 << layerB);
            Layers[layerB] &= ~(1 << layerA);
        }
    }

    [InlineArray(LayerCount)]
    public struct LayerRows
    {
        private int _row;
    }
}
