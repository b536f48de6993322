using System.Runtime.CompilerServices;

namespace Thornmaw.Simulation;

// Arrays that lie inside the records themselves, so that a frame is copied and checksummed as one block.

/// <summary>Two values inside a record.</summary>
[InlineArray(2)]
public struct Array2<T> where T : unmanaged
{
    private T _first;
}

/// <summary>Three values inside a record.</summary>
[InlineArray(3)]
public struct Array3<T> where T : unmanaged
{
    private T _first;
}

/// <summary>Four values inside a record.</summary>
[InlineArray(4)]
public struct Array4<T> where T : unmanaged
{
    private T _first;
}

/// <summary>Five values inside a record.</summary>
[InlineArray(5)]
public struct Array5<T> where T : unmanaged
{
    private T _first;
}

/// <summary>Six values inside a record.</summary>
[InlineArray(6)]
public struct Array6<T> where T : unmanaged
{
    private T _first;
}

/// <summary>Seven values inside a record, one for each seat.</summary>
[InlineArray(7)]
public struct Array7<T> where T : unmanaged
{
    private T _first;
}

/// <summary>128 values inside a record.</summary>
[InlineArray(128)]
public struct Array128<T> where T : unmanaged
{
    private T _first;
}
