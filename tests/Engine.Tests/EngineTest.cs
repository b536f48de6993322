using System.Runtime.CompilerServices;
using Xunit;

namespace Thornmaw.Engine.Tests;

/// <summary>Gives each test an engine that has just started, and collects what it logs.</summary>
public abstract class EngineTest : IDisposable
{
    protected EngineTest()
    {
        GameLoop.Reset();
        Log.Written += Collect;
    }

    /// <summary>Errors and exceptions of this test. A test that expects some empties the list.</summary>
    protected List<string> Errors { get; } = [];

    protected List<string> Trace { get; } = [];

    /// <summary>Without it, a test that names no folder would open the accounts of whoever runs it.</summary>
    [ModuleInitializer]
    internal static void PlayInAFolderOfItsOwn()
    {
        var folder = Directory.CreateTempSubdirectory("thornmaw-tests-");
        Application.PersistentFolder = folder.FullName;
        AppDomain.CurrentDomain.ProcessExit += (_, _) => folder.Delete(recursive: true);
    }

    public virtual void Dispose()
    {
        GameLoop.Reset();
        Log.Written -= Collect;
        Assert.Empty(Errors);
        GC.SuppressFinalize(this);
    }

    protected static void Step(int frames = 1, float seconds = 0.1f)
    {
        for (var i = 0; i < frames; i++)
            GameLoop.Step(seconds);
    }

    private void Collect(LogLevel level, string text, object? context)
    {
        if (level >= LogLevel.Error)
            Errors.Add(text);
    }
}
