using System.Globalization;
using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Draws an icon for everything that has registered itself for the map.</summary>
public sealed class MapIconManager : InterfaceBehaviour
{
    /// <summary>On smaller icons nobody could read a number.</summary>
    private const float SmallestWithNumber = 32;

    /// <summary>
    /// Its own image is the background, that of its first child the icon, that of the second the glow over it; the third child
    /// counts down.
    /// </summary>
    public RectTransform miniMapIconPrefab = null!;

    public MapElementRegistry? registry;

    /// <summary>Metres of the world, around its middle, that the map shows from left to right.</summary>
    public float width = 100;

    /// <summary>The same from bottom to top.</summary>
    public float height = 100;

    public float iconScaleFactor = 1;

    private readonly List<MiniMapIconData> minimapIcons = [];
    private readonly List<IMappableEntity> _shown = [];
    private Canvas? parentCanavas;

    public void UpdateIcons()
    {
        if (registry == null)
            return;
        Collect(registry);
        for (var i = 0; i < _shown.Count; i++)
        {
            if (i == minimapIcons.Count)
                minimapIcons.Add(new(PoolController.SpawnInstance(miniMapIconPrefab, Transform)));
            Show(minimapIcons[i], _shown[i]);
        }
        for (var i = _shown.Count; i < minimapIcons.Count; i++)
            SetActive(minimapIcons[i], false);
    }

    /// <summary>Places and turns an icon like its entity. The icon of something beyond the map stands at the edge.</summary>
    public void SetIconTransform(RectTransform icon, IMappableEntity entity)
    {
        var place = entity.GetWorldPosition;
        icon.AnchorMin = icon.AnchorMax = Vector2.Clamp(new(place.X / width + 0.5f, place.Z / height + 0.5f), Vector2.Zero, Vector2.One);
        icon.AnchoredPosition = Vector2.Zero;
        var heading = Vector3.Transform(Vector3.UnitZ, entity.GetWorldRotation);
        icon.Angle = MathF.Atan2(-heading.X, heading.Z) * 180 / MathF.PI;
    }

    protected override void OnCreated() => parentCanavas = Canvas;

    protected override void OnLateFrame() => UpdateIcons();

    // The entries are sorted, not the icon objects: moving those would redraw a map on which nothing has changed.
    private void Collect(MapElementRegistry entities)
    {
        _shown.Clear();
        if (parentCanavas is not { IsActiveAndEnabled: true })
            return;
        foreach (var entity in entities)
        {
            if (!entity.IsVisible)
                continue;
            var place = _shown.Count;
            while (place > 0 && _shown[place - 1].SortOrder > entity.SortOrder)
                place--;
            _shown.Insert(place, entity);
        }
    }

    private void Show(MiniMapIconData icon, IMappableEntity entity)
    {
        SetActive(icon, true);
        SetIconTransform(icon.rootTransform, entity);
        var size = entity.IconSize * iconScaleFactor;
        icon.background.Enabled = entity.BackgroundIcon != null;
        // A portrait is clipped to the disc behind it; a building's icon is its own background and needs no clip.
        icon.clip.Enabled = entity.BackgroundIcon != null && entity.BackgroundIcon != entity.Icon;
        (icon.background.Sprite, icon.background.Color) = (entity.BackgroundIcon, entity.BackgroundColor);
        (icon.image.Sprite, icon.image.Color, icon.image.FillAmount) = (entity.Icon, entity.Color, entity.IconFill);
        icon.rootTransform.SizeDelta = icon.image.RectTransform.SizeDelta = size;
        icon.fadeSpy.Color = entity.SpyDroneColor;
        icon.seconds.SceneObject.SetActive(entity.SecondsLeft > 0 && size.Y >= SmallestWithNumber);
        if (icon.seconds.SceneObject.ActiveSelf)
            icon.seconds.Value = entity.SecondsLeft.ToString(CultureInfo.InvariantCulture);
    }

    private static void SetActive(MiniMapIconData icon, bool active)
    {
        if (icon.rootTransform.SceneObject.ActiveSelf != active)
            PoolController.SetInstanceActive(icon.rootTransform.SceneObject, active);
    }

    /// <summary>An icon and its pictures.</summary>
    private sealed class MiniMapIconData(RectTransform root)
    {
        public readonly RectTransform rootTransform = root;
        public readonly Image background = root.SceneObject.GetComponent<Image>()!;
        public readonly RectClip clip = root.SceneObject.GetComponent<RectClip>()!;
        public readonly Image image = root.Children[0].SceneObject.GetComponent<Image>()!;
        public readonly Image fadeSpy = root.Children[1].SceneObject.GetComponent<Image>()!;
        public readonly Text seconds = root.Children[2].SceneObject.GetComponent<Text>()!;
    }
}
