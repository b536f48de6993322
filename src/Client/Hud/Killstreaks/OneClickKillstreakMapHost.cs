using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Lets the player choose one point of the open map, by a tap or with a cursor that a gamepad or the arrow keys move.</summary>
public sealed class OneClickKillstreakMapHost : MiniMapCameraTap.DefaultMapHost
{
    /// <summary>Metres that a fully pushed stick crosses in a second.</summary>
    private const float CursorSpeed = 120;

    private bool isConfirmed;
    private bool _usesArrows;
    private Vector3 targetPosition;

    /// <summary>Hands out the call once it is confirmed, and closes the map.</summary>
    public KillstreakInput GetInput(MiniMapCameraTap mapTap)
    {
        if (!isConfirmed)
            return new() { KillstreakButton = false };
        isConfirmed = false;
        mapTap.CloseMinimap();
        return new() { KillstreakButton = true, targetLocations = new(targetPosition.ToFixed()) };
    }

    public override void OnOpenMap(MiniMapCameraTap mapTap)
    {
        (isConfirmed, _usesArrows, targetPosition, KeyChoice.PointsAtMap) = (false, false, default, true);
        ShowCursor(mapTap, IsUsingController);
        base.OnOpenMap(mapTap);
    }

    public override void OnCloseMap(MiniMapCameraTap mapTap)
    {
        base.OnCloseMap(mapTap);
        KeyChoice.PointsAtMap = false;
        ShowCursor(mapTap, false);
        mapTap.Host = null;
    }

    public override void OnPointerClick(MiniMapCameraTap mapTap, PointerEventData data)
    {
        if (GetNormalizedPoint(mapTap, data, out var point))
            (targetPosition, isConfirmed) = (mapTap.NormalizedPointToWorld(point), true);
    }

    public override void OnLateUpdate(MiniMapCameraTap mapTap)
    {
        // A dead hero can't call a killstreak.
        if (Player.ButtonDown("CancelAim") || ViewHelper.localPlayerView.OrNothing() is { IsDead: true })
        {
            mapTap.CloseMinimap();
            return;
        }
        // Of all keys only the arrows bring up the cursor: a player who points with the mouse may press others meanwhile.
        _usesArrows = Devices.LastController == ControllerType.Keyboard && (_usesArrows || KeyChoice.Arrows != Vector2.Zero);
        if (!IsUsingController && !_usesArrows)
        {
            ShowCursor(mapTap, false);
            return;
        }
        if (Player.ButtonDown("Ability3") || (_usesArrows ? Devices.KeyDown(Key.Return) : Player.ButtonDown("Ability0")))
        {
            isConfirmed = true;
            return;
        }
        var stick = _usesArrows ? KeyChoice.Arrows : Player.Axis2D("AbilityHorizontal", "AbilityVertical");
        var way = stick * CursorSpeed * Clock.FrameTime;
        // Converted to a point on the map and back, which keeps the cursor inside the map.
        var point = mapTap.WorldToNormalized(targetPosition + new Vector3(way.X, 0, way.Y));
        targetPosition = mapTap.NormalizedPointToWorld(point);
        ShowCursor(mapTap, true);
        if (mapTap.KillstreakCursor is { } cursor)
            (cursor.RectTransform.AnchorMin, cursor.RectTransform.AnchorMax, cursor.RectTransform.AnchoredPosition) = (point, point, Vector2.Zero);
    }

    // While a place is being chosen, the map takes no pings and no drags.
    public override void OnPingMap(MiniMapCameraTap mapTap, PointerEventData data) { }
    public override void OnInitializePotentialDrag(MiniMapCameraTap mapTap, PointerEventData data) { }
    public override void OnBeginDrag(MiniMapCameraTap mapTap, PointerEventData data) { }
    public override void OnDrag(MiniMapCameraTap mapTap, PointerEventData data) { }
    public override void OnEndDrag(MiniMapCameraTap mapTap, PointerEventData data) { }

    private static void ShowCursor(MiniMapCameraTap mapTap, bool on)
    {
        if (mapTap.KillstreakCursor.IsAlive())
            mapTap.KillstreakCursor.SceneObject.SetActive(on);
    }
}
