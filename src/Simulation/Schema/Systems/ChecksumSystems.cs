namespace Thornmaw.Simulation;

/// <summary>Runs first in a tick, and does nothing: machines compare whole frames, so single steps need no checksums.</summary>
public sealed class ChecksumCheckSystem : SystemBase
{
    public override void Update(Frame frame)
    {
    }
}

/// <summary>Runs last in a tick, and does nothing either, see <see cref="ChecksumCheckSystem"/>.</summary>
public sealed class ChecksumSystem : SystemBase
{
    public override void Update(Frame frame)
    {
    }
}

/// <summary>What reports say about the checksums of single steps.</summary>
public static class ChecksumSystemExtensions
{
    public const string Status = "Checksum is Disabled";
}
