namespace Thornmaw.Engine;

/// <summary>A mistake in a sound or music file, with its place.</summary>
public sealed class SoundFileException(string file, int line, string problem) : FormatException($"{file}, line {line}: {problem}");
