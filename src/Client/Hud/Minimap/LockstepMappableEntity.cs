using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Puts the view of something in the match on the map.</summary>
public abstract class LockstepMappableEntity : Behaviour, IMappableEntity
{
    public EntityPrefabRoot entityPrefabRoot = null!;
    public MapElementRegistry? registry;
    public Sprite? icon;
    public Vector2 iconSize = new(100, 100);
    public Color iconColor = Color.White;
    public Sprite? backgroundIcon;
    public Color backgroundColor = Color.White;
    public Color spyDroneColor = new(1, 0.965591f, 0, 0);
    public string[] mappableTags = [];
    public int sortingOrder;

    private float iconFill = 1;

    public virtual bool IsVisible { get; set; }

    public virtual int SortOrder
    {
        get => sortingOrder;
        set => sortingOrder = value;
    }

    public virtual Sprite? Icon
    {
        get => icon;
        set => icon = value;
    }

    public virtual Color Color
    {
        get => iconColor;
        set => iconColor = value;
    }

    public virtual Vector2 IconSize
    {
        get => iconSize;
        set => iconSize = value;
    }

    public virtual float IconFill
    {
        get => iconFill;
        set => iconFill = Math.Clamp(value, 0, 1);
    }

    public Sprite? BackgroundIcon
    {
        get => backgroundIcon;
        set => backgroundIcon = value;
    }

    public virtual Color BackgroundColor
    {
        get => backgroundColor;
        set => backgroundColor = value;
    }

    public virtual Color SpyDroneColor
    {
        get => spyDroneColor;
        set => spyDroneColor = value;
    }

    public virtual Vector3 GetWorldPosition => Transform.Position;
    public virtual Quaternion GetWorldRotation => Transform.Rotation;
    public virtual string[] GetMappableTags => mappableTags;
    public virtual int SecondsLeft => 0;

    protected override void OnEnabled() => registry?.Register(this);

    protected override void OnDisabled() => registry?.Unregister(this);
}
