namespace ZindleTools.API;

/// <summary>How a value gets from its start to its end.</summary>
public enum InterpelationType
{
    Lerp = 0,

    /// <summary>Along an arc for rotations; a straight line for everything else.</summary>
    Slerp = 1,
    SmoothStep = 2,

    /// <summary>Along a path that several points bend.</summary>
    Bezier = 3,
    Spring = 4,
    Sine = 5,
    Cubic = 6,
    Back = 7,
    Elastic = 8,
    Bounce = 9,
    AnimationCurve = 10,
}
