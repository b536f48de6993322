using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Decides what touching the map does: look around, ping, or choose the target of a killstreak.</summary>
public interface IMapHost
{
    /// <summary>The place of the world under the finger.</summary>
    Vector3 pointerWorldPosition { get; }

    void OnPointerEnter(MiniMapCameraTap mapTap, PointerEventData data);
    void OnPointerExit(MiniMapCameraTap mapTap, PointerEventData data);
    void OnPointerDown(MiniMapCameraTap mapTap, PointerEventData data);
    void OnPointerUp(MiniMapCameraTap mapTap, PointerEventData data);
    void OnPointerClick(MiniMapCameraTap mapTap, PointerEventData data);
    void OnInitializePotentialDrag(MiniMapCameraTap mapTap, PointerEventData data);
    void OnBeginDrag(MiniMapCameraTap mapTap, PointerEventData data);
    void OnDrag(MiniMapCameraTap mapTap, PointerEventData data);
    void OnEndDrag(MiniMapCameraTap mapTap, PointerEventData data);
    void OnOpenMap(MiniMapCameraTap mapTap);
    void OnCloseMap(MiniMapCameraTap mapTap);
    void OnUpdate(MiniMapCameraTap mapTap);
    void OnLateUpdate(MiniMapCameraTap mapTap);
    void OnPingMap(MiniMapCameraTap mapTap, PointerEventData data);
}
