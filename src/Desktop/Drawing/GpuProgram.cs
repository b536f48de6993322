using System.Numerics;
using System.Text;
using Raylib_cs;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>A shader program, made from "shaders/common.glsl", a vertex shader and a fragment shader.</summary>
internal sealed unsafe class GpuProgram : IDisposable
{
    private readonly Dictionary<string, int> _uniformLocations = [];
    private readonly uint _id;

    public GpuProgram(string vertexFile, string fragmentFile, ShaderFeatures features = ShaderFeatures.None, params string[] defines)
    {
        var switches = Enum.GetValues<ShaderFeatures>().Where(static feature => int.IsPow2((int)feature))
            .Select(feature => $"{feature.ToString().ToUpperInvariant()} {(features.HasFlag(feature) ? "true" : "false")}");
        var common = $"#version 330\n{string.Concat(switches.Concat(defines).Select(static define => $"#define {define}\n"))}{Read("common.glsl")}";
        var program = Raylib.LoadShaderFromMemory($"{common}\n{Read(vertexFile)}", $"{common}\n{Read(fragmentFile)}");
        // A program that does not compile is replaced by raylib's own, with the compiler's words in its log.
        if (program.Id == Rlgl.GetShaderIdDefault())
            throw new InvalidDataException($"The shaders {vertexFile} and {fragmentFile} do not compile; the lines above say why.");
        _id = program.Id;
    }

    /// <summary>Number of the view whose camera, light and maps it has been told.</summary>
    public long PreparedView { get; set; }

    public void Use() => Rlgl.EnableShader(_id);

    public void Set(string name, float value) => Send(name, &value, ShaderUniformDataType.Float, 1);

    public void Set(string name, int value) => Send(name, &value, ShaderUniformDataType.Int, 1);

    public void Set(string name, Vector2 value) => Send(name, &value, ShaderUniformDataType.Vec2, 1);

    public void Set(string name, Vector3 value) => Send(name, &value, ShaderUniformDataType.Vec3, 1);

    public void Set(string name, Vector4 value) => Send(name, &value, ShaderUniformDataType.Vec4, 1);

    public void Set(string name, ReadOnlySpan<Vector4> values)
    {
        fixed (Vector4* first = values)
            Send(name, first, ShaderUniformDataType.Vec4, values.Length);
    }

    /// <summary>Sent row by row: the shader puts the rows together as columns, which suits its column vectors.</summary>
    public void Set(string name, Matrix4x4 value) => Send(name, &value, ShaderUniformDataType.Vec4, 4);

    /// <summary>Binds a texture to a slot and tells the program about it.</summary>
    public void SetTexture(string name, int slot, uint texture)
    {
        GpuTextures.Attach(slot, texture);
        Set(name, slot);
    }

    public void Dispose() => Rlgl.UnloadShaderProgram(_id);

    private void Send(string name, void* value, ShaderUniformDataType type, int count)
    {
        if (!_uniformLocations.TryGetValue(name, out var location))
            fixed (byte* text = Encoding.ASCII.GetBytes(name + '\0'))
                _uniformLocations[name] = location = Rlgl.GetLocationUniform(_id, (sbyte*)text);
        if (location >= 0)
            Rlgl.SetUniform(location, value, (int)type, count);
    }

    private static string Read(string file) => File.ReadAllText(Content.PathOf($"shaders/{file}"));
}
