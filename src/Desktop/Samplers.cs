using System.Runtime.InteropServices;

namespace Thornmaw.Desktop;

/// <summary>
/// Takes away the sampler objects that Skia leaves on texture units. They would overrule how the world's textures are read:
/// one that expects mipmaps makes a texture without them black. Raylib has no call for this.
/// </summary>
internal static unsafe class Samplers
{
    private const uint Slots = 8;

    private static readonly delegate* unmanaged<uint, uint, void> Bind = (delegate* unmanaged<uint, uint, void>)Find("glBindSampler");

    public static void Clear()
    {
        for (uint slot = 0; slot < Slots; slot++)
            Bind(slot, 0);
    }

    private static nint Find(string name) => OperatingSystem.IsWindows()
        ? wglGetProcAddress(name)
        : NativeLibrary.GetExport(NativeLibrary.Load(OperatingSystem.IsMacOS() ? "/System/Library/Frameworks/OpenGL.framework/OpenGL" : "libGL.so.1"), name);

    [DllImport("opengl32", CharSet = CharSet.Ansi)]
    private static extern nint wglGetProcAddress(string name);
}
