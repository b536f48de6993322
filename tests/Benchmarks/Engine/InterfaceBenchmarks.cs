using BenchmarkDotNet.Attributes;
using SkiaSharp;
using Thornmaw.Engine;

namespace Thornmaw.Benchmarks;

/// <summary>
/// A screen of 300 elements: panels, icons and texts. The canvas takes every call and paints nothing, since painting is the
/// graphics card's work. Aim: under a millisecond a frame, and nothing allocated while nothing changes.
/// </summary>
[MemoryDiagnoser]
public class InterfaceBenchmarks
{
    private readonly SKNoDrawCanvas _target = new(1920, 1080);
    private readonly List<Text> _texts = [];
    private readonly char[] _number = new char[8];
    private Transform _row = null!;
    private int _frame;

    [GlobalSetup]
    public void Build()
    {
        GameLoop.Reset();
        new SceneObject("Events").AddComponent<EventSystem>();
        var screen = new SceneObject("Screen");
        screen.AddComponent<Canvas>();
        screen.AddComponent<GraphicRaycaster>();
        for (var i = 0; i < 100; i++)
        {
            var card = new SceneObject("Card", screen.Transform);
            card.AddComponent<Image>().Style = "Card";
            card.AddComponent<Button>();
            card.RectTransform!.Pin = Pin.BottomLeft;
            card.RectTransform.AnchoredPosition = new(i % 15 * 125, i / 15 * 150);
            new SceneObject("Icon", card.Transform).AddComponent<Image>().Sprite = Sprite.Load("icons/claw");
            var text = new SceneObject("Text", card.Transform).AddComponent<Text>();
            text.Value = $"{i}";
            _texts.Add(text);
            _row = card.Transform;
        }
        Frame();
    }

    [Benchmark]
    public void NothingChanges() => Frame();

    [Benchmark]
    public void TenNumbersChange()
    {
        _frame++;
        for (var i = 0; i < 10; i++)
        {
            (_frame * 10 + i).TryFormat(_number, out var length);
            _number[length] = '\0';
            _texts[i].SetCharArray(_number);
        }
        Frame();
    }

    [Benchmark]
    public void OneCardMoves()
    {
        _row.LocalPosition += new System.Numerics.Vector3(_frame++ % 2 == 0 ? 1 : -1, 0, 0);
        Frame();
    }

    private void Frame()
    {
        Devices.MoveMouse(new(700 + _frame % 2, 400));
        GameLoop.Step(1 / 60f);
        Canvases.Draw(_target);
    }
}
