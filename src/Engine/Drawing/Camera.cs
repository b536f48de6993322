using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>An eye in the world: where its object stands, looking along the object's forward axis.</summary>
public sealed class Camera : Behaviour
{
    private static readonly List<Camera> Open = [];

    /// <summary>The cameras that are switched on, lowest <see cref="Depth"/> first.</summary>
    public static IReadOnlyList<Camera> All => Open;

    /// <summary>The first camera whose object carries the tag "MainCamera", or simply the first.</summary>
    public static Camera? Main
    {
        get
        {
            foreach (var camera in Open)
                if (camera.SceneObject.Tag == "MainCamera")
                    return camera;
            return Open.Count > 0 ? Open[0] : null;
        }
    }

    [Stored] public bool Orthographic { get; set; }

    /// <summary>Half the height that an orthographic camera sees.</summary>
    [Stored] public float OrthographicSize { get; set; } = 5;

    /// <summary>Vertical, in degrees.</summary>
    [Stored] public float FieldOfView { get; set; } = 42;

    [Stored] public float Near { get; set; } = 0.3f;
    [Stored] public float Far { get; set; } = 200;

    /// <summary>One bit for each layer that it sees.</summary>
    [Stored] public int LayerMask { get; set; } = -1;

    [Stored] public Color ClearColor { get; set; } = new(0.62f, 0.8f, 0.86f);

    /// <summary>Shows figures from near: they get crisp colour borders, and a warm key and a cool rim light that follow the camera.</summary>
    [Stored] public bool CloseUp { get; set; }

    /// <summary>Cameras with a higher one draw later.</summary>
    [Stored] public int Depth { get; set; }

    /// <summary>Where the picture goes; nothing means the window.</summary>
    public RenderTexture? Target { get; set; }

    public Vector2 PixelSize => Target is null ? Devices.ScreenSize : new(Target.Width, Target.Height);

    public Matrix4x4 View => Matrix4x4.CreateLookToLeftHanded(Transform.Position, Transform.Forward, Transform.Up);

    /// <summary>Depth runs from 0 at <see cref="Near"/> to 1 at <see cref="Far"/>.</summary>
    public Matrix4x4 Projection
    {
        get
        {
            var aspect = PixelSize.X / MathF.Max(PixelSize.Y, 1);
            return Orthographic
                ? Matrix4x4.CreateOrthographicLeftHanded(OrthographicSize * 2 * aspect, OrthographicSize * 2, Near, Far)
                : Matrix4x4.CreatePerspectiveFieldOfViewLeftHanded(FieldOfView * MathF.PI / 180, aspect, Near, Far);
        }
    }

    /// <summary>Draws now, whether the camera is on or not.</summary>
    public void Render() => Painter.Current?.Render(this, null, "");

    /// <summary>
    /// Draws only surfaces whose material has the same value for <paramref name="tag"/> as the replacement shader, and draws them
    /// with that shader.
    /// </summary>
    public void RenderWithShader(Shader replacement, string tag) => Painter.Current?.Render(this, replacement, tag);

    /// <summary>A place as part of the picture: 0 0 is bottom left, 1 1 top right, z the distance in front of the eye.</summary>
    public Vector3 WorldToViewport(Vector3 world)
    {
        var seen = Vector3.Transform(world, View);
        var point = Vector4.Transform(new Vector4(seen, 1), Projection);
        return new(point.X / point.W * 0.5f + 0.5f, point.Y / point.W * 0.5f + 0.5f, seen.Z);
    }

    public Vector3 ViewportToWorld(Vector3 viewport)
    {
        var (origin, direction) = ViewportRay(new(viewport.X, viewport.Y));
        var forward = Transform.Forward;
        return origin + direction * ((viewport.Z - Vector3.Dot(origin - Transform.Position, forward)) / Vector3.Dot(direction, forward));
    }

    /// <summary>In pixels from the bottom left of the camera's picture.</summary>
    public Vector2 WorldToScreen(Vector3 world)
    {
        var point = WorldToViewport(world);
        return new Vector2(point.X, point.Y) * PixelSize;
    }

    /// <summary>The line of sight through a screen point.</summary>
    public (Vector3 Origin, Vector3 Direction) ScreenRay(Vector2 point) => ViewportRay(point / PixelSize);

    /// <summary>Where the line of sight through a screen point meets the horizontal plane at a height, if it does.</summary>
    public Vector3? ScreenToGround(Vector2 point, float height = 0)
    {
        var (origin, direction) = ScreenRay(point);
        var distance = (height - origin.Y) / direction.Y;
        return float.IsFinite(distance) && distance > 0 ? origin + direction * distance : null;
    }

    public void CopySettings(Camera other)
    {
        (Orthographic, OrthographicSize, FieldOfView, Near, Far) =
            (other.Orthographic, other.OrthographicSize, other.FieldOfView, other.Near, other.Far);
        (LayerMask, ClearColor, Depth, Target, CloseUp) = (other.LayerMask, other.ClearColor, other.Depth, other.Target, other.CloseUp);
        (Transform.Position, Transform.Rotation) = (other.Transform.Position, other.Transform.Rotation);
    }

    internal static void Reset() => Open.Clear();

    protected override void OnEnabled()
    {
        var place = Open.FindIndex(camera => camera.Depth > Depth);
        Open.Insert(place < 0 ? Open.Count : place, this);
    }

    protected override void OnDisabled() => Open.Remove(this);

    private (Vector3, Vector3) ViewportRay(Vector2 point)
    {
        Matrix4x4.Invert(View * Projection, out var back);
        var (near, far) = (Unproject(0), Unproject(1));
        return (near, Vector3.Normalize(far - near));

        Vector3 Unproject(float depth)
        {
            var world = Vector4.Transform(new Vector4(point.X * 2 - 1, point.Y * 2 - 1, depth, 1), back);
            return new Vector3(world.X, world.Y, world.Z) / world.W;
        }
    }
}
