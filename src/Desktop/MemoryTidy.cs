using System.Runtime.InteropServices;
using SkiaSharp;
using Thornmaw.Client;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>Gives back to the system what the menu and the loading have left behind, in the moment before a match is seen.</summary>
internal static unsafe class MemoryTidy
{
    /// <summary>For decoded pictures, which the graphics card has its own copies of.</summary>
    private const long DecodedPictureBytes = 8 << 20;

    public static void Begin()
    {
        SKGraphics.SetResourceCacheTotalByteLimit(DecodedPictureBytes);
        Scenes.Loaded += static (scene, _) =>
        {
            if (scene.Name == GamePlayConfig.GameplayScene)
                GameLoop.Post(Tidy);
        };
    }

    private static void Tidy()
    {
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        // Only glibc has this, and only it needs telling.
        if (NativeLibrary.TryGetExport(NativeLibrary.GetMainProgramHandle(), "malloc_trim", out var trim))
            ((delegate* unmanaged<nuint, int>)trim)(0);
    }
}
