using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client.DevScenes;

/// <summary>
/// Shows a hero in a corner of the screen through a camera of its own, and draws a glowing line around it in the world:
/// first the hero's mask, grown and blurred, then laid over the picture.
/// </summary>
internal sealed class Portrait : Behaviour, ICameraListener
{
    private const int HeroLayer = 5;

    private readonly Material _outline = new(Shader.Outline);
    private RenderTexture? _scene;
    private RenderTexture? _mask;
    private RenderTexture? _grown;
    private RenderTexture? _blurred;
    private Camera _maskCamera = null!;
    private Camera _portraitCamera = null!;

    public Transform Hero { get; set; } = null!;

    public void BeforeRendering(Camera camera)
    {
        var (width, height) = ((int)Devices.ScreenSize.X, (int)Devices.ScreenSize.Y);
        _scene ??= RenderTexture.GetTemporary(width, height, depthBits: 16);
        _mask ??= RenderTexture.GetTemporary(width, height, 0, RenderFormat.OneByte);
        _grown ??= RenderTexture.GetTemporary(width / 2, height / 2, 0, RenderFormat.OneByte);
        _blurred ??= RenderTexture.GetTemporary(width / 2, height / 2, 0, RenderFormat.OneByte);
        camera.Target = _scene;
    }

    public void AfterRendering(Camera camera)
    {
        _maskCamera.CopySettings(camera);
        (_maskCamera.Target, _maskCamera.ClearColor) = (_mask, Color.Black);
        _maskCamera.RenderWithShader(Shader.OutlineMask, "Mask");
        camera.Target = null;
        _outline.SetColor("_Color", new(1, .95f, .4f));
        _outline.SetFloat("_Dilate", 3);
        _outline.SetFloat("_BlurSize", 1);
        _outline.SetTexture("_SceneTex", _scene);
        _outline.SetTexture("_MaskTex", _mask);
        Painter.Copy(_mask, _grown, _outline, 0);
        Painter.Copy(_grown, _blurred, _outline, 2);
        Painter.Copy(_blurred, _grown, _outline, 3);
        Painter.Copy(_grown, null, _outline, 1);
    }

    protected override void OnFirstFrame()
    {
        Hero.GetComponent<SkinnedMeshRenderer>()!.Material.SetOverrideTag("Mask", "Enable");
        _maskCamera = new SceneObject("Mask").AddComponent<Camera>();
        _maskCamera.Enabled = false;
        _portraitCamera = new SceneObject("Portrait camera").AddComponent<Camera>();
        (_portraitCamera.Depth, _portraitCamera.FieldOfView) = (-1, 26);
        (_portraitCamera.LayerMask, _portraitCamera.ClearColor) = (1 << HeroLayer, new(.1f, .16f, .24f, .8f));
        Hero.SceneObject.Layer = HeroLayer;
        var canvas = new SceneObject("Screen", null, active: false);
        canvas.AddComponent<RectTransform>();
        canvas.AddComponent<Canvas>();
        var image = new SceneObject("Portrait", canvas.Transform);
        var place = image.AddComponent<RectTransform>();
        (place.AnchorMin, place.AnchorMax, place.Pivot) = (Vector2.Zero, Vector2.Zero, Vector2.Zero);
        (place.AnchoredPosition, place.SizeDelta) = (new(24, 24), new(260, 260));
        image.AddComponent<CameraImage>().Camera = _portraitCamera;
        canvas.SetActive(true);
    }

    protected override void OnLateFrame()
    {
        var eye = _portraitCamera.Transform;
        eye.Position = Hero.TransformPoint(new(2.4f, 2.1f, 5.4f));
        eye.Rotation = Rotations.Look(Hero.TransformPoint(new(0, 1.15f, .4f)) - eye.Position);
    }
}
