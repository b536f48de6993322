namespace Thornmaw.Services;

/// <summary>How large a message may be before its reader gives up.</summary>
internal readonly record struct ReadLimits(int Bytes, int Depth, int Values)
{
    public static ReadLimits Request => new(Limits.MessageBytes, Limits.ValueDepth, Limits.ValuesInMessage);

    /// <summary>Wider in every way, because the server wraps and gathers what clients have sent.</summary>
    public static ReadLimits Answer => new(Limits.AnswerBytes, Limits.ValueDepth * 3, Limits.AnswerBytes);
}
