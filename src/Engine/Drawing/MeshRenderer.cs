using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Shows a surface where its object stands.</summary>
public class MeshRenderer : Renderer
{
    private string _bodyName = "";
    private string _skin = "";

    public MeshRenderer() => SharedMaterial = new Material(Shader.Body);

    public Mesh? Mesh { get; set; }

    /// <summary>The sculpted body that the surface comes from, if it is one.</summary>
    public Body? Body { get; private set; }

    /// <summary>Shows a sculpted body by its file's name.</summary>
    [Stored]
    public string BodyName
    {
        get => _bodyName;
        set
        {
            _bodyName = value;
            if (value == "")
                (Body, Mesh) = (null, null);
            else
                Show(Bodies.Load(value), _skin);
        }
    }

    /// <summary>The name of the body's palette to use; empty for its own.</summary>
    [Stored]
    public string Skin
    {
        get => _skin;
        set
        {
            _skin = value;
            if (Body is null)
                return;
            foreach (var material in Materials)
                material.Palette = Body.ColoursOf(value);
        }
    }

    public override Bounds Bounds =>
        Mesh is null ? new(Transform.Position, Vector3.Zero) : Bounds.Between(Mesh.Lowest, Mesh.Highest).Transformed(Transform.LocalToWorld);

    /// <summary>The coarsest mesh that is fine enough for particles to start from.</summary>
    internal Mesh? RoughMesh => Mesh?.Within(0.01f);

    /// <summary>World position and normal of a vertex of <see cref="RoughMesh"/> in the present pose.</summary>
    internal virtual (Vector3 Place, Vector3 Normal) SurfacePoint(int index)
    {
        ref readonly var vertex = ref RoughMesh!.Vertices[index];
        return (Transform.TransformPoint(vertex.Position), Vector3.Transform(vertex.Normal, Transform.Rotation));
    }

    public virtual void Show(Body body, string skin = "")
    {
        (Body, Mesh, _bodyName) = (body, body.Mesh, body.Name);
        Skin = skin;
    }
}
