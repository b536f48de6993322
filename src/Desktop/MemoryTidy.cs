using System.Runtime.InteropServices;
using SkiaSharp;
using Thornmaw.Client;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>Gives back to the system what the menu and the loading have left behind, in the moment before a match is seen.</summary>
internal static unsafe class MemoryTidy
{
    /// <summary>The limit for Skia's cache of decoded pictures, of which the graphics card has its own copies.</summary>
    private const long DecodedPictureBytes = 8 << 20;

    /// <summary>M_MMAP_THRESHOLD, an option of glibc's mallopt.</summary>
    private const int OwnPagesOption = -3;

    /// <summary>
    /// From this size on, a block gets pages of its own, which return to the system when it is freed. That costs the system
    /// time, and software drivers ask for blocks of some megabytes in every frame.
    /// </summary>
    private const int OwnPagesBytes = 32 << 20;

    /// <summary>M_TRIM_THRESHOLD, an option of glibc's mallopt.</summary>
    private const int SpareOption = -1;

    private static readonly TimeSpan TrimInterval = TimeSpan.FromSeconds(4);

    /// <summary>The driver's shader compiler leaves tens of megabytes of holes in the heap, long after the loading.</summary>
    private static readonly Timer Trimmer = new(static _ => Trim());

    public static void Begin()
    {
        // By default, glibc raises the first limit to the largest block that it has seen freed, and the second, how
        // much may lie free at the heap's end, to twice that. Setting one of them stops both from growing. So the
        // second is set too, or glibc would return the heap's end and request it again in every frame.
        if (FromGlibc("mallopt") is var address and not 0)
        {
            var setOption = (delegate* unmanaged<int, int, int>)address;
            setOption(OwnPagesOption, OwnPagesBytes);
            setOption(SpareOption, OwnPagesBytes * 2);
        }
        Trimmer.Change(TrimInterval, TrimInterval);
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
        Trim();
    }

    private static void Trim()
    {
        if (FromGlibc("malloc_trim") is var trim and not 0)
            ((delegate* unmanaged<nuint, int>)trim)(0);
    }

    // Only glibc has these functions, and only it needs telling.
    private static nint FromGlibc(string name) => NativeLibrary.TryGetExport(NativeLibrary.GetMainProgramHandle(), name, out var address) ? address : 0;
}
