using System.Numerics;

namespace Thornmaw.Engine.Tests;

/// <summary>A component with one stored member of every kind.</summary>
public class Panel : Behaviour, IStorageCallbacks
{
    public Label? Title;
    public SceneObject? Row;
    public Panel? Other;
    public TunedData? Data;
    public Curve Fade = Curve.Linear(0, 0, 1, 1);
    public Prices Prices = new();
    public List<Line> Lines = [];
    public string[]? Words = ["default"];
    public EngineEvent OnClose = new();
    public EngineEvent<bool> OnToggled = new();
    public Action? NotAValue;
    [NotStored] public int Frames;
    [Stored, FormerName("speed"), FormerName("velocity")] private float _pace = 1;

    [Stored]
    public Vector2 Size
    {
        get;
        set => field = value.X >= 0 ? value : throw new ArgumentException("a size cannot be negative");
    }

    [Stored]
    public int Highest { get; set; } = 1;

    /// <summary>Has a setter like those of the engine's controls: it limits the value, and raises an event.</summary>
    [Stored]
    public int Level
    {
        get;
        set
        {
            field = Math.Min(value, Highest);
            OnToggled.Invoke(true);
        }
    }

    public float Pace => _pace;

    public List<string> Calls { get; } = [];

    public void OnBeforeSerialize() => Calls.Add("before");

    public void OnAfterDeserialize() => Calls.Add($"after, {Prices.Count} prices");

    public void Close() => Calls.Add("close");

    public void Show(bool visible) => Calls.Add($"show {visible}");

    public void Show() => Calls.Add("show");

    public void Paint(Color color, Label? label) => Calls.Add($"paint {color} {label?.Name}");

    protected override void OnCreated() => Calls.Add("created");
}

public sealed class Label : Behaviour
{
    public int Size = 12;

    [Stored] public string Text { get; set; } = "";
}

[Storable]
public struct Line
{
    public string Text;
    public Label? Label;
}

/// <summary>Keeps its entries in arrays while it is stored, as dictionaries do.</summary>
[Storable]
public sealed class Prices : IStorageCallbacks
{
    [Stored] private string[]? _keys;
    [Stored] private int[]? _values;
    private Dictionary<string, int>? _prices;

    public int Count => _prices?.Count ?? -1;

    public int this[string key]
    {
        get => _prices![key];
        set => (_prices ??= [])[key] = value;
    }

    public void OnBeforeSerialize() => (_keys, _values) = (_prices?.Keys.ToArray(), _prices?.Values.ToArray());

    public void OnAfterDeserialize()
    {
        if (_keys is not null)
            _prices = _keys.Zip(_values!).ToDictionary(pair => pair.First, pair => pair.Second);
    }
}

public sealed class TunedData : DataAsset
{
    public float Health = 100;
    public SceneObject? Body;
    public TunedData? Next;

    [NotStored] public bool IsReady;

    protected override void OnLoaded() => IsReady = true;
}
