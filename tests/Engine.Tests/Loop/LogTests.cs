using Xunit;

namespace Thornmaw.Engine.Tests;

public sealed class LogTests : EngineTest
{
    [Fact]
    public void AGameWhoseTerminalWasClosedGoesOn()
    {
        var (terminal, told) = (Console.Out, false);
        Log.Written += Hear;
        Console.SetOut(new ClosedTerminal());
        try
        {
            Log.Warning("The connection to the server was lost.");
        }
        finally
        {
            Console.SetOut(terminal);
            Log.Written -= Hear;
        }
        Assert.True(told);

        void Hear(LogLevel level, string text, object? context) => told = true;
    }

    private sealed class ClosedTerminal : StringWriter
    {
        public override void WriteLine(string? value) => throw new IOException("Input/output error");
    }
}
