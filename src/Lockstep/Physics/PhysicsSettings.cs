using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Thornmaw.Lockstep;

/// <summary>How bodies move and which layers meet, inside a frame.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct PhysicsSettings
{
    public FPVector2 Gravity;

    /// <summary>How often bodies in a crowd are pushed apart in one step.</summary>
    public int SolverIterations;

    /// <summary>Into how many equal parts a tick is cut.</summary>
    public int Substeps;

    /// <summary>Whether triggers report static colliders too.</summary>
    public bool RaiseCollisionEventsForStatics;

    /// <summary>For each layer, the mask of the layers that it meets.</summary>
    public LayerRows Layers;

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

    [InlineArray(LayerTable.Capacity)]
    public struct LayerRows
    {
        private int _row;
    }
}

/// <summary>The names of the physics layers.</summary>
public sealed class LayerTable(params string[] names)
{
    public const int Capacity = 32;

    public int Count => names.Length;

    public string this[int layer] => names[layer];

    public int Index(string name)
    {
        var index = Array.IndexOf(names, name);
        return index >= 0 ? index : throw new ArgumentException($"There is no physics layer named '{name}'.");
    }

    /// <summary>The mask that queries take, for any number of layers.</summary>
    public int Mask(params ReadOnlySpan<string> layers)
    {
        var mask = 0;
        foreach (var name in layers)
            mask |= 1 << Index(name);
        return mask;
    }
}
