namespace Thornmaw.Services;

/// <summary>A message that cannot be understood, or that asks for more than is allowed.</summary>
public sealed class WireFormatException(string problem) : FormatException(problem);
