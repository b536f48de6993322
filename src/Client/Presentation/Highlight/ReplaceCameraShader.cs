using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw;

/// <summary>What the outline effect puts on the screen: all of it, or one of its steps.</summary>
public enum PassMode
{
    raw,
    mask,
    outline,
    final,
}

/// <summary>
/// Draws a line around everything on some layers whose materials carry a mark. A second camera paints them white; that
/// picture is grown, blurred and laid over the scene.
/// </summary>
public sealed class ReplaceCameraShader : Behaviour, ICameraListener
{
    private const int MAX_ITERATION = 4;
    private const int MAX_BLUR = 10;
    private const int MAX_DILATION = 6;
    private const int MAX_DOWNSAMPLE = 4;

    // Passes of the outline's material.
    private const int Grow = 0;
    private const int Compose = 1;
    private const int BlurAcross = 2;
    private const int BlurDown = 3;
    private const int Overlay = 4;

    private static readonly int MaskTex = ShaderProperty.Id("_MaskTex");
    private static readonly int Dilate = ShaderProperty.Id("_Dilate");
    private static readonly int BlurSize = ShaderProperty.Id("_BlurSize");

    public string shaderKeyword = "Mask";
    public Shader OutlineMask = Shader.OutlineMask;
    public Shader PostOutline = Shader.Outline;
    public PassMode mode = PassMode.final;

    /// <summary>The layers that may have an outline.</summary>
    public int mask = -1;

    public Camera? maskCamera;

    [Stored] private int m_downSample;
    [Stored] private Color m_outlineColor = Color.White;
    [Stored] private int m_dilation = 5;
    [Stored] private float m_blur;
    [Stored] private int m_blurIterations;

    private Camera? _sceneCamera;
    private Material? outlineMaterial;
    private RenderTexture? sceneTexture;
    private RenderTexture? maskTexture;
    private RenderTexture? hPass;
    private RenderTexture? vPass;

    public Color OutlineColor
    {
        get => m_outlineColor;
        set
        {
            m_outlineColor = value;
            Validate();
        }
    }

    public float Blur
    {
        get => m_blur;
        set
        {
            m_blur = value;
            Validate();
        }
    }

    public int Dilation
    {
        get => m_dilation;
        set
        {
            m_dilation = value;
            Validate();
        }
    }

    public int Iterations
    {
        get => m_blurIterations;
        set
        {
            m_blurIterations = value;
            Validate();
        }
    }

    /// <summary>How often the size of the blurred pictures is halved.</summary>
    public float DownSample
    {
        get => m_downSample;
        set
        {
            m_downSample = (int)value;
            Validate();
        }
    }

    // For sliders, which know only floating point.

    public void SetIteration(float iterations) => Iterations = (int)iterations;

    public void SetDilation(float dilation) => Dilation = (int)dilation;

    public void SetOutlineHue(float hue) => OutlineColor = Color.FromHsv(hue, 1, 1);

    public void SetMode(int newMode) => SetMode((PassMode)Math.Clamp(newMode, 0, (int)PassMode.final));

    public void SetMode(PassMode newMode) => mode = newMode;

    public void BeforeRendering(Camera camera)
    {
        if (!_sceneCamera.IsAlive() || !maskCamera.IsAlive())
        {
            Log.Warning($"Cannot Apply Effect from {this}\n" + (_sceneCamera.IsAlive()
                ? "Lost the secondary Image Effects camera. Unable to apply image effects."
                : "Lost Primary Camera. Unable to apply image effects."));
            Enabled = false;
            return;
        }
        FitBuffers(camera);
        maskCamera.CopySettings(camera);
        (maskCamera.ClearColor, maskCamera.LayerMask, maskCamera.Target) = (Color.Black, mask, maskTexture);
        // The finished picture is drawn straight to the screen, which is antialiased, and the outline is laid over it there.
        if (mode == PassMode.final)
            return;
        Fit(ref sceneTexture, (int)camera.PixelSize.X, (int)camera.PixelSize.Y, 16, RenderFormat.Color);
        camera.Target = sceneTexture;
    }

    public void AfterRendering(Camera camera)
    {
        camera.Target = null;
        if (mode != PassMode.raw)
            maskCamera!.RenderWithShader(OutlineMask, shaderKeyword);
        if (mode is PassMode.raw or PassMode.mask)
            Painter.Copy(mode == PassMode.raw ? sceneTexture : maskTexture, null);
        else
            DrawOutline(outlineMaterial!);
        maskCamera!.Target = null;
    }

    protected override void OnEnabled()
    {
        _sceneCamera = GetComponent<Camera>();
        // A camera of its own, because it is destroyed with the effect, and other cameras here are still needed then.
        maskCamera = maskCamera.OrNothing() ?? new SceneObject("Image Effects Camera", Transform).AddComponent<Camera>();
        maskCamera.Transform.SetParent(Transform);
        (maskCamera.Transform.LocalPosition, maskCamera.Transform.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
        // It draws only when this effect tells it to.
        maskCamera.Enabled = false;
        outlineMaterial = new(PostOutline);
        Validate();
    }

    protected override void OnDisabled()
    {
        if (_sceneCamera.IsAlive())
            _sceneCamera.Target = null;
        Release(ref sceneTexture);
        Release(ref maskTexture);
        Release(ref hPass);
        Release(ref vPass);
        outlineMaterial?.Destroy();
        maskCamera.OrNothing()?.SceneObject.Destroy();
        (outlineMaterial, maskCamera) = (null, null);
    }

    private void DrawOutline(Material material)
    {
        material.SetTexture(MaskTex, maskTexture);
        Painter.Copy(maskTexture, vPass, material, Grow);
        for (var i = 0; i < m_blurIterations; i++)
        {
            material.SetFloat(BlurSize, m_blur / (1 << m_downSample) + i);
            Painter.Copy(vPass, hPass, material, BlurAcross);
            Painter.Copy(hPass, vPass, material, BlurDown);
        }
        Painter.Copy(vPass, null, material, mode == PassMode.outline ? Compose : Overlay);
    }

    private void FitBuffers(Camera camera)
    {
        var (width, height) = ((int)camera.PixelSize.X, (int)camera.PixelSize.Y);
        Fit(ref maskTexture, width, height, 0, RenderFormat.OneByte);
        Fit(ref hPass, width >> m_downSample, height >> m_downSample, 0, RenderFormat.OneByte);
        Fit(ref vPass, width >> m_downSample, height >> m_downSample, 0, RenderFormat.OneByte);
    }

    private static void Fit(ref RenderTexture? texture, int width, int height, int depth, RenderFormat format)
    {
        if (texture.IsAlive() && texture.Width == width && texture.Height == height)
            return;
        Release(ref texture);
        texture = RenderTexture.GetTemporary(width, height, depth, format);
    }

    private static void Release(ref RenderTexture? texture)
    {
        RenderTexture.ReleaseTemporary(texture);
        texture = null;
    }

    private void Validate()
    {
        m_blurIterations = Math.Clamp(m_blurIterations, 0, MAX_ITERATION);
        m_blur = Math.Clamp(m_blur, 0, MAX_BLUR);
        m_dilation = Math.Clamp(m_dilation, 0, MAX_DILATION);
        m_downSample = Math.Clamp(m_downSample, 0, MAX_DOWNSAMPLE);
        outlineMaterial?.SetColor(ShaderProperty.Color, m_outlineColor);
        outlineMaterial?.SetFloat(Dilate, m_dilation);
    }
}
