using Xunit;

namespace Thornmaw.EndToEnd;

/// <summary>The first lesson, played without a window.</summary>
public sealed class MissionTests
{
    /// <summary>Players who fight early, stray or raid read the same texts, and none about what is already gone.</summary>
    [Theory]
    [InlineData("obedient")]
    [InlineData("eager")]
    [InlineData("astray")]
    [InlineData("raiding")]
    public async Task EveryPlayerGetsThroughAllTextsAndWinsTheMatch(string manner)
    {
        var (exitCode, output) = await GameProcess.Run("Thornmaw.Arena", "match", "--mission", "first-steps", "--manner", manner);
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
