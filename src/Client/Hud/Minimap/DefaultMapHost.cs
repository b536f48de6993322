using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

public sealed partial class MiniMapCameraTap
{
    /// <summary>Used while no other host is set. The small map moves the camera, and the large one sends pings.</summary>
    public class DefaultMapHost : IMapHost
    {
        public virtual Vector3 pointerWorldPosition { get; protected set; }

        public virtual void OnPointerEnter(MiniMapCameraTap mapTap, PointerEventData data) => mapTap.isPointerInside = true;

        public virtual void OnPointerExit(MiniMapCameraTap mapTap, PointerEventData data) => mapTap.isPointerInside = false;

        public virtual void OnPointerDown(MiniMapCameraTap mapTap, PointerEventData data)
        {
            mapTap.isPointerDown = true;
            if (!mapTap.IsMapOpen)
                UpdatePointerPosition(mapTap, data);
        }

        public virtual void OnPointerUp(MiniMapCameraTap mapTap, PointerEventData data) => mapTap.isPointerDown = false;

        public virtual void OnPointerClick(MiniMapCameraTap mapTap, PointerEventData data)
        {
            if (!mapTap.IsMapOpen)
                return;
            mapTap.PingMinimap(data);
            mapTap.CloseMinimap();
        }

        public virtual void OnInitializePotentialDrag(MiniMapCameraTap mapTap, PointerEventData data)
        {
            if (!mapTap.IsMapOpen)
                UpdatePointerPosition(mapTap, data);
        }

        public virtual void OnBeginDrag(MiniMapCameraTap mapTap, PointerEventData data) => mapTap.isDragging = true;

        public virtual void OnDrag(MiniMapCameraTap mapTap, PointerEventData data)
        {
            if (!mapTap.IsMapOpen && mapTap.isPointerInside)
                UpdatePointerPosition(mapTap, data);
        }

        public virtual void OnEndDrag(MiniMapCameraTap mapTap, PointerEventData data) =>
            (mapTap.isDragging, mapTap.isPointerDown) = (false, false);

        public virtual void OnOpenMap(MiniMapCameraTap mapTap) => ShowButtons(mapTap, isOpen: true);

        public virtual void OnCloseMap(MiniMapCameraTap mapTap) => ShowButtons(mapTap, isOpen: false);

        public virtual void OnUpdate(MiniMapCameraTap mapTap) { }

        public virtual void OnLateUpdate(MiniMapCameraTap mapTap)
        {
            if (Player.ButtonDown("CancelAim"))
                mapTap.CloseMinimap();
        }

        public virtual void OnPingMap(MiniMapCameraTap mapTap, PointerEventData data)
        {
            if (!GetNormalizedPoint(mapTap, data, out var point))
                return;
            Send(point, ViewHelper.localTeam);
            mapTap.Receive(point, (int)ViewHelper.localTeam);
        }

        /// <summary>The point of the map under the pointer; false, and the middle, when there is none.</summary>
        protected static bool GetNormalizedPoint(MiniMapCameraTap mapTap, PointerEventData data, out Vector2 point)
        {
            var isFound = mapTap.MapTransform.TryScreenToLocal(data.Position, out var local);
            point = isFound ? mapTap.MapTransform.Rect.FractionOf(local) : new(0.5f);
            return isFound;
        }

        protected void UpdatePointerPosition(MiniMapCameraTap mapTap, PointerEventData data)
        {
            if (GetNormalizedPoint(mapTap, data, out var point))
                pointerWorldPosition = mapTap.NormalizedPointToWorld(point);
        }

        protected static bool IsUsingController => Devices.LastController == ControllerType.Joystick;

        protected static InputPlayer Player => Devices.Player(0);

        private static void ShowButtons(MiniMapCameraTap mapTap, bool isOpen)
        {
            Show(mapTap.miniMapMessageButton, !isOpen);
            Show(mapTap.miniMapMessageCancelButton, isOpen);
        }

        private static void Show(CanvasGroup? button, bool on)
        {
            if (button.IsAlive())
                WindowManager.ToggleCanvasGroup(button, on);
        }
    }
}
