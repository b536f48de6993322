using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Shows its own object on the map, such as a building or the camera.</summary>
public sealed class MappableTransformEntity : Behaviour, IMappableEntity
{
    public MapElementRegistry? registry;
    public Sprite? miniMapSprite;
    public Sprite? backgroundSprite;
    public bool visible = true;
    public Vector2 iconSize = new(100, 100);
    public Color iconColor = Color.White;
    public Color backgroundColor = Color.White;
    public string[] mappableTags = [];
    public int sortingOrder;

    [Stored] private float iconFill = 1;

    public bool IsVisible
    {
        get => visible;
        set => visible = value;
    }

    public float IconFill
    {
        get => iconFill;
        set => iconFill = Math.Clamp(value, 0, 1);
    }

    public int SortOrder => sortingOrder;
    public Sprite? Icon => miniMapSprite;
    public Vector2 IconSize => iconSize;
    public Color Color => iconColor;
    public Sprite? BackgroundIcon => backgroundSprite;
    public Color BackgroundColor => backgroundColor;
    public Color SpyDroneColor => Color.Clear;
    public Vector3 GetWorldPosition => Transform.Position;
    public Quaternion GetWorldRotation => Transform.Rotation;
    public string[] GetMappableTags => mappableTags;

    protected override void OnEnabled() => registry?.Register(this);

    protected override void OnDisabled() => registry?.Unregister(this);
}
