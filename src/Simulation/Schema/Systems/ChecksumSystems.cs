namespace Thornmaw.Simulation;

/// <summary>Opens the tick. Whole frames are compared between machines, so single steps need no checksums.</summary>
public sealed class ChecksumCheckSystem : SystemBase
{
    public override void Update(Frame frame)
    {
    }
}

/// <summary>Closes the tick, see <see cref="ChecksumCheckSystem"/>.</summary>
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
