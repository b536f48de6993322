namespace Thornmaw.Engine;

/// <summary>Draws or copies a picture on demand, apart from the cameras' regular ones. Does nothing without a window.</summary>
public abstract class Painter
{
    /// <summary>The renderer of the window; none while the game runs without one.</summary>
    public static Painter? Current { get; set; }

    /// <summary>Copies a picture into another or, without a target, onto the screen; through a pass of a material, if there is one.</summary>
    public static void Copy(Texture? source, RenderTexture? target, Material? material = null, int pass = 0) =>
        Current?.CopyNow(source, target, material, pass);

    protected abstract void CopyNow(Texture? source, RenderTexture? target, Material? material, int pass);

    protected internal abstract void Render(Camera camera, Shader? replacement, string tag);
}

/// <summary>A component that hears when the camera on its object is about to draw, and when it has drawn.</summary>
public interface ICameraListener
{
    void BeforeRendering(Camera camera);

    void AfterRendering(Camera camera);
}
