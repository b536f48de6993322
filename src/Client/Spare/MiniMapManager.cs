using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>An older way to create single map icons, which only logs an error. The map finds its entries by itself.</summary>
public sealed class MiniMapManager : Behaviour
{
    public static MiniMapManager? instance { get; private set; }

    public static RectTransform? CreateMiniMapIcon(string name, Sprite? sprite, Vector3 position, Vector2 dimensions, Transform? target,
        bool tracked, Vector2 offset, int priorityLevel)
    {
        Log.Error("CreateMiniMapIcon is depreciated, use MappableEntity Components instead");
        return null;
    }

    protected override void OnCreated() => instance = this;
}
