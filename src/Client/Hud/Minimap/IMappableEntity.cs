using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Something that has an icon on the map.</summary>
public interface IMappableEntity
{
    bool IsVisible { get; }

    /// <summary>Higher ones lie over lower ones.</summary>
    int SortOrder { get; }

    Sprite? Icon { get; }
    Vector2 IconSize { get; }
    Color Color { get; }

    /// <summary>How much of the icon is filled, from 0 to 1.</summary>
    float IconFill { get; }

    Sprite? BackgroundIcon { get; }
    Color BackgroundColor { get; }

    /// <summary>Laid over the icon while the player's spy drone is out.</summary>
    Color SpyDroneColor { get; }

    Vector3 GetWorldPosition { get; }
    Quaternion GetWorldRotation { get; }
    string[] GetMappableTags { get; }

    /// <summary>Counted down beside the icon on the large map; 0 when there is nothing to wait for.</summary>
    int SecondsLeft => 0;
}
