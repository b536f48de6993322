using Xunit;

namespace Thornmaw.EndToEnd;

/// <summary>The first lesson, played without a window.</summary>
public sealed class MissionTests
{
    [Fact]
    public async Task APlayerWhoDoesWhatTheTextsSayWinsTheMatch()
    {
        var (exitCode, output) = await GameProcess.Run("Thornmaw.Arena", "match", "--mission", "first-steps");
        Assert.True(exitCode == 0, output);
        Assert.Contains("Press Space to break the nexus", output, StringComparison.Ordinal);
        Assert.Contains("The mission ends with the match.", output, StringComparison.Ordinal);
    }

    [Fact]
    public async Task APlayerWhoTouchesNothingIsWaitedFor()
    {
        var (exitCode, output) = await GameProcess.Run("Thornmaw.Arena", "match", "--mission", "first-steps", "--idle");
        Assert.Equal(1, exitCode);
        Assert.Contains("still waits at step 1", output, StringComparison.Ordinal);
    }
}
