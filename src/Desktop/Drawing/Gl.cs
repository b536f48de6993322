using System.Runtime.InteropServices;

namespace Thornmaw.Desktop;

/// <summary>The few OpenGL functions for which raylib has no call. They can be used once the window is open.</summary>
internal static unsafe class Gl
{
    public const uint Renderbuffer = 0x8D41;
    public const uint ReadFramebuffer = 0x8CA8;
    public const uint DrawFramebuffer = 0x8CA9;
    public const uint Rgba8 = 0x8058;
    public const uint Depth24 = 0x81A6;
    public const uint ColorBufferBit = 0x4000;
    public const uint Nearest = 0x2600;
    public const uint Linear = 0x2601;

    private const uint RendererName = 0x1F01;

    private static readonly nint Library = NativeLibrary.Load(OperatingSystem.IsWindows() ? "opengl32.dll"
        : OperatingSystem.IsMacOS() ? "/System/Library/Frameworks/OpenGL.framework/OpenGL" : "libGL.so.1");

    public static readonly delegate* unmanaged<uint, uint, void> BindSampler = (delegate* unmanaged<uint, uint, void>)Find("glBindSampler");

    public static readonly delegate* unmanaged<int, uint*, void> GenRenderbuffers = (delegate* unmanaged<int, uint*, void>)Find("glGenRenderbuffers");

    public static readonly delegate* unmanaged<int, uint*, void> DeleteRenderbuffers = (delegate* unmanaged<int, uint*, void>)Find("glDeleteRenderbuffers");

    public static readonly delegate* unmanaged<uint, uint, void> BindRenderbuffer = (delegate* unmanaged<uint, uint, void>)Find("glBindRenderbuffer");

    public static readonly delegate* unmanaged<uint, int, uint, int, int, void> RenderbufferStorageMultisample =
        (delegate* unmanaged<uint, int, uint, int, int, void>)Find("glRenderbufferStorageMultisample");

    public static readonly delegate* unmanaged<int, int, int, int, int, int, int, int, uint, uint, void> BlitFramebuffer =
        (delegate* unmanaged<int, int, int, int, int, int, int, int, uint, uint, void>)Find("glBlitFramebuffer");

    // Without this, the runtime may look for the functions before there is a context.
    static Gl()
    {
    }

    /// <summary>The graphics card, or what stands in for one, in its driver's words.</summary>
    public static string Renderer { get; } = Marshal.PtrToStringUTF8(((delegate* unmanaged<uint, nint>)Find("glGetString"))(RendererName)) ?? "";

    /// <summary>The processor draws every pixel.</summary>
    public static bool IsSoftware { get; } =
        ((string[])["llvmpipe", "softpipe", "Software", "Basic Render"]).Any(static name => Renderer.Contains(name, StringComparison.OrdinalIgnoreCase));

    // Windows exports only the oldest functions; its driver has the others.
    private static nint Find(string name) =>
        NativeLibrary.TryGetExport(Library, name, out var function) ? function
        : OperatingSystem.IsWindows() && wglGetProcAddress(name) is not 0 and var ofDriver ? ofDriver
        : throw new NotSupportedException($"The graphics driver lacks {name}, which is part of OpenGL 3.3.");

    [DllImport("opengl32", CharSet = CharSet.Ansi)]
    private static extern nint wglGetProcAddress(string name);
}
