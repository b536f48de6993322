using Corvane.Bloomet.Context;
using Thornmaw.Engine;
using Thornmaw.Utilities;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>
/// Shows popups, each over those that are open. They stand in a window of their own, on a canvas over all menus, which opens
/// with the first and closes with the last.
/// </summary>
[Storable]
public sealed class MessageManager
{
    /// <summary>A template for each kind, which bears the name of its member of <see cref="MessageType"/>.</summary>
    public List<SceneObject> MessagePrefab = [];

    public string ViewName = "MessageScreen";

    private readonly HashSet<SceneObject> _open = [];
    private Transform? _transformView;

    static MessageManager() => GameLoop.WasReset += static () => Instance = null;

    /// <summary>For code that can't have the manager injected.</summary>
    public static MessageManager? Instance { get; private set; }

    public WindowManager WindowManager { get; private set; } = null!;

    /// <summary>Where the window of the popups lives, whatever canvas other windows use.</summary>
    public Transform? CanvasTransform { get; set; }

    /// <summary>Popups that are open.</summary>
    public int ActiveMessages => _open.Count;

    /// <summary>While a popup is open, keys and buttons are meant for it and for nothing below it.</summary>
    public static bool IsAnyOpen => Instance is { ActiveMessages: > 0 };

    [Inject] public IInjectionBinder InjectionBinder { get; set; } = null!;

    public void MapBindings(StandardContext context)
    {
        WindowManager = context.InjectionBinder.GetInstance<WindowManager>();
        Instance = this;
    }

    /// <returns>The popup, for <see cref="CloseMessage"/>. Once closed, it may be reused for another message.</returns>
    public SceneObject? ShowMessage(MessageType messageType, MessageData messageData)
    {
        if (MessagePrefab.Find(template => template.Name == messageType.ToString()) is not { } template)
        {
            Log.Warning($"No popup is called '{messageType}': the list of MessageManager in assets/boot/Core.xml lacks it.");
            return null;
        }
        if (!OpenHost())
            return null;
        SceneObject? message = null;
        try
        {
            message = PoolController.SpawnInstance(template, _transformView);
            _open.Add(message);
            message.Transform.MoveToEnd();
            var popup = message.GetComponent<MessagePrefab>()!;
            InjectionBinder.Injector.Inject(popup);
            popup.SetData(messageData, CloseMessage);
        }
        catch
        {
            // When a service is missing or the data is of the wrong kind, no empty popup may be left covering the menu.
            CloseMessage(message);
            CloseHostIfEmpty();
            throw;
        }
        PoolController.Activate(message);
        return message;
    }

    public void ShowError(string title, string body) => ShowMessage(MessageType.Error, new ErrorMessageData { Title = title, Body = body });

    /// <summary>Does nothing for a popup that is closed already: a second click may still be on its way.</summary>
    public void CloseMessage(SceneObject? message)
    {
        if (message is null || !_open.Remove(message))
            return;
        if (message.IsAlive())
        {
            message.GetComponent<MessagePrefab>()?.ClearData();
            PoolController.DespawnInstance(message);
        }
        CloseHostIfEmpty();
    }

    private void CloseHostIfEmpty()
    {
        // WindowHide would refuse when the menu's canvas is gone, as it may be by now.
        if (_open.Count == 0 && WindowManager.GetWindowView(ViewName) is { } host)
            WindowManager.CloseWindow(host, force: true);
    }

    private bool OpenHost()
    {
        if (WindowManager.IsActive(ViewName) && _transformView.IsAlive())
            return true;
        // Popups that were open have been destroyed with their canvas.
        _open.RemoveWhere(static message => message.IsDestroyed);
        var others = WindowManager.GetCanvasTransform();
        WindowManager.SetCanvasTransform(CanvasTransform);
        _transformView = WindowManager.WindowShow(ViewName)?.Transform;
        WindowManager.SetCanvasTransform(others);
        return _transformView is not null;
    }
}
