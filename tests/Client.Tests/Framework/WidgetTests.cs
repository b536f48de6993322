using SkiaSharp;
using Thornmaw.Engine;
using Thornmaw.Engine.Tests;
using Xunit;

namespace Thornmaw.Client.Tests.Framework;

public sealed class WidgetTests : EngineTest
{
    private readonly Canvas _canvas;

    public WidgetTests() => _canvas = new SceneObject("Canvas").AddComponent<Canvas>();

    [Fact]
    public void ACarouselShowsItsChildrenInTurn()
    {
        var place = Place(100, 100);
        var content = Place(300, 100, place);
        content.RectTransform!.Pin = Pin.Left;
        for (var i = 0; i < 3; i++)
            Place(100, 100, content);
        var view = place.AddComponent<ScrollView>();
        view.Horizontal = true;
        place.AddComponent<ScrollViewAdWheel>();
        Step();

        var seen = new List<float>();
        for (var turn = 0; turn < 4; turn++)
        {
            seen.Add(view.HorizontalNormalizedPosition);
            Step(43);
        }
        Assert.Equal([0, 0.5f, 1, 0], seen);
    }

    [Theory]
    [InlineData(false, false, false, "RGBW")]
    [InlineData(true, false, false, "WBGR")]
    [InlineData(false, true, false, "GRWB")]
    [InlineData(false, false, true, "RWBG")]
    [InlineData(true, false, true, "GBWR")]
    public void APictureCanBeMirroredAndLaidOnItsSide(bool swapU, bool swapV, bool swapUV, string corners)
    {
        var colors = new Dictionary<SKColor, char> { [SKColors.Red] = 'R', [SKColors.Lime] = 'G', [SKColors.Blue] = 'B', [SKColors.White] = 'W' };
        // From the lower left one, clockwise.
        SKPoint[] quarters = [new(0, 1), new(0, 0), new(1, 0), new(1, 1)];
        using var picture = new SKBitmap(80, 80);
        using (var canvas = new SKCanvas(picture))
            foreach (var (quarter, color) in quarters.Zip(colors.Keys))
                canvas.DrawRect(quarter.X * 40, quarter.Y * 40, 40, 40, new() { Color = color });
        var image = Place(80, 40).AddComponent<SwapUV>();
        (image.Sprite, image.swapU, image.swapV, image.swapUV) = (new("corners", SKImage.FromBitmap(picture)), swapU, swapV, swapUV);
        Step();

        using var screen = new SKBitmap((int)Devices.ScreenSize.X, (int)Devices.ScreenSize.Y);
        using (var canvas = new SKCanvas(screen))
            Canvases.Draw(canvas);
        var middle = image.RectTransform.ScreenRect.Center;
        Assert.Equal(corners, string.Concat(quarters.Select(quarter => colors.GetValueOrDefault(
            screen.GetPixel((int)(middle.X + quarter.X * 20 - 10), (int)(screen.Height - middle.Y + quarter.Y * 20 - 10)), '?'))));
    }

    [Fact]
    public void ASmallPictureFillsTheScreenUntilThePlayerGoesOn()
    {
        var preview = Load("Preview", """
            <Template Name="Preview">
              <RectTransform />
              <PreviewImageBehaviour previewButton="#Small" closeButton="#Large/Close" pip="#Small"
                previewScreen="#Large" screenGroup="#Large" continueGroup="#Large/Prompt" />
              <Object Name="Small"><Image /><Button /></Object>
              <Object Name="Large"><Image /><CanvasGroup /><Object Name="Close"><Button /></Object><Object Name="Prompt"><CanvasGroup /></Object></Object>
            </Template>
            """);
        var large = preview.Transform.Find("Large")!;
        var (group, prompt) = (large.GetComponent<CanvasGroup>()!, large.Find("Prompt")!.GetComponent<CanvasGroup>()!);

        preview.Transform.Find("Small")!.GetComponent<Button>()!.Click();
        Step(5);
        // When it is closed while it is still opening, it opens fully and then closes.
        large.Find("Close")!.GetComponent<Button>()!.OnClick.Invoke();
        Assert.InRange(group.Alpha, 0.1f, 0.9f);
        Step(40);
        Assert.Equal((0, false, false), (group.Alpha, group.BlocksRaycasts, prompt.BlocksRaycasts));
    }

    [Fact]
    public void APanelGoesOnByItselfUnlessItClosesBefore()
    {
        var panel = new SceneObject("Panel", null, active: false);
        var loading = panel.AddComponent<PanelLoading>();
        loading.buttonTap = Place(10, 10).AddComponent<Button>();
        loading.buttonTap.OnClick.AddListener(() => Trace.Add("pressed"));
        loading.onDelayComplete.AddListener(() => Trace.Add("complete"));
        var dispatcher = panel.AddComponent<OnEnableDispatcher>();
        dispatcher.delay = 1;
        dispatcher.WhenEnabled.AddListener(shown => Trace.Add($"{shown.Name} on"));
        dispatcher.DelayedOnEnabled.AddListener(_ => Trace.Add("later"));

        panel.SetActive(true);
        Step(5);
        dispatcher.Enabled = false;
        Step(20);
        panel.SetActive(false);
        Step(60);
        Assert.Equal(["Panel on"], Trace);

        dispatcher.Enabled = true;
        panel.SetActive(true);
        Step(52);
        Assert.Equal(["Panel on", "Panel on", "later", "pressed"], Trace);
    }

    private SceneObject Load(string name, string template)
    {
        var theme = File.ReadAllText(Content.PathOf("theme.xml"));
        using var content = new ContentFolder();
        content.Write("theme.xml", theme);
        content.Write($"{name}.xml", template);
        return Resources.Load<SceneObject>(name)!.Instantiate(_canvas.Transform);
    }

    private SceneObject Place(float width, float height, SceneObject? parent = null)
    {
        var place = new SceneObject("", parent?.Transform ?? _canvas.Transform).AddComponent<RectTransform>();
        place.SizeDelta = new(width, height);
        return place.SceneObject;
    }
}
