using System.Numerics;
using Silk.NET.OpenGL;
using Thornmaw.Engine;
using static Thornmaw.Desktop.OpenGl;

namespace Thornmaw.Desktop;

/// <summary>A shader program, made from "shaders/common.glsl", a vertex shader and a fragment shader.</summary>
internal sealed unsafe class GpuProgram : IDisposable
{
    private readonly Dictionary<string, int> _uniformLocations = [];
    private readonly uint _id = Gl.CreateProgram();

    public GpuProgram(string vertexFile, string fragmentFile, ShaderFeatures features = ShaderFeatures.None, params string[] defines)
    {
        var switches = Enum.GetValues<ShaderFeatures>().Where(static feature => int.IsPow2((int)feature))
            .Select(feature => $"{feature.ToString().ToUpperInvariant()} {(features.HasFlag(feature) ? "true" : "false")}");
        var common = $"#version 330\n{string.Concat(switches.Concat(defines).Select(static define => $"#define {define}\n"))}{Read("common.glsl")}";
        var vertexShader = Compile(ShaderType.VertexShader, vertexFile, common);
        var fragmentShader = Compile(ShaderType.FragmentShader, fragmentFile, common);
        Gl.AttachShader(_id, vertexShader);
        Gl.AttachShader(_id, fragmentShader);
        Gl.LinkProgram(_id);
        Gl.DeleteShader(vertexShader);
        Gl.DeleteShader(fragmentShader);
        if (Gl.GetProgram(_id, ProgramPropertyARB.LinkStatus) == 0)
            throw new InvalidDataException($"The shaders {vertexFile} and {fragmentFile} do not fit together:\n{Gl.GetProgramInfoLog(_id)}");
    }

    /// <summary>Number of the view for which the program's camera, light and maps were set last.</summary>
    public long PreparedView { get; set; }

    public void Use() => Gl.UseProgram(_id);

    public void Set(string name, float value) => Gl.Uniform1(Find(name), value);

    public void Set(string name, int value) => Gl.Uniform1(Find(name), value);

    public void Set(string name, Vector2 value) => Gl.Uniform2(Find(name), value);

    public void Set(string name, Vector3 value) => Gl.Uniform3(Find(name), value);

    public void Set(string name, Vector4 value) => Gl.Uniform4(Find(name), value);

    public void Set(string name, ReadOnlySpan<Vector4> values)
    {
        fixed (Vector4* first = values)
            Gl.Uniform4(Find(name), (uint)values.Length, (float*)first);
    }

    /// <summary>Sent row by row: the shader puts the rows together as columns, which suits its column vectors.</summary>
    public void Set(string name, Matrix4x4 value) => Gl.Uniform4(Find(name), 4, (float*)&value);

    /// <summary>Binds a texture to a slot and tells the program about it.</summary>
    public void SetTexture(string name, int slot, uint texture)
    {
        GpuTextures.Attach(slot, texture);
        Set(name, slot);
    }

    public void Dispose() => Gl.DeleteProgram(_id);

    private static uint Compile(ShaderType type, string file, string common)
    {
        var shader = Gl.CreateShader(type);
        Gl.ShaderSource(shader, $"{common}\n{Read(file)}");
        Gl.CompileShader(shader);
        return Gl.GetShader(shader, ShaderParameterName.CompileStatus) != 0 ? shader
            : throw new InvalidDataException($"The shader {file} does not compile:\n{Gl.GetShaderInfoLog(shader)}");
    }

    // Returns −1, which OpenGL ignores, for a uniform that the compiler has removed because the program doesn't need it.
    private int Find(string name)
    {
        if (!_uniformLocations.TryGetValue(name, out var location))
            _uniformLocations[name] = location = Gl.GetUniformLocation(_id, name);
        return location;
    }

    private static string Read(string file) => File.ReadAllText(Content.PathOf($"shaders/{file}"));
}
