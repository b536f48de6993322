namespace Thornmaw.Desktop;

/// <summary>What a shader can be compiled without. Shaders know each as a constant of that name, in capitals.</summary>
[Flags]
internal enum ShaderFeatures
{
    None = 0,
    Skinned = 1,
    MatCap = 2,
    Crumbling = 4,
    Fog = 8,
    Shadows = 16,
    Detail = 32,
    All = Skinned | MatCap | Crumbling | Fog | Shadows | Detail,
}
