using System.Runtime;
using Svg.Skia;
using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Desktop;

/// <summary>Lets idle cores compile, while the window opens and the splash screen shows, what the menu will need at once.</summary>
public static class WarmUp
{
    /// <returns>Done when the splash screen may read its drawings.</returns>
    public static Task Begin()
    {
        // The runtime notes which methods a start uses, and compiles them ahead of need at the next one.
        ProfileOptimization.SetProfileRoot(Content.CacheFolder);
        ProfileOptimization.StartProfile("start.jit");
        _ = Rehearse(static () => _ = (ContentFingerprint.Current, ServerContent.Read()));
        return Rehearse(static () =>
        {
            using var drawing = new SKSvg();
            drawing.FromSvg(File.ReadAllText(Content.PathOf("art/thorns.svg")));
        });
    }

    // Exceptions are dropped here: the code that needs the result runs into the same one again, and can tell the player.
    private static Task Rehearse(Action work) =>
        Task.Factory.StartNew(work, TaskCreationOptions.LongRunning).ContinueWith(static done => _ = done.Exception, TaskScheduler.Default);
}
