using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Registers the device for push messages once the player is signed in, and announces those that arrive.</summary>
public sealed class PushNotificationService(PushMessagingClient messaging)
{
    private string _token = "";

    static PushNotificationService() => GameLoop.WasReset += static () => Instance = null;

    /// <summary>For code that can't have the service injected.</summary>
    public static PushNotificationService? Instance { get; private set; }

    public PushMessagingClient Messaging { get; } = messaging;

    /// <summary>The notification's body, and the notification.</summary>
    public BrakkaAction<string, PushNotification> OnPushMessage { get; } = new();

    public BrakkaAction<string> OnPushError { get; } = new();

    [Inject] public IRealtimeDatabaseService RealtimeDatabaseService { get; set; } = null!;

    public void BindComponents()
    {
        Instance ??= this;
        Messaging.TokenReceived.AddListener(SetToken);
        Messaging.MessageReceived.AddListener(OnMessageReceived);
    }

    public void UnbindComponents()
    {
        Instance = null;
        Messaging.TokenReceived.RemoveListener(SetToken);
        Messaging.MessageReceived.RemoveListener(OnMessageReceived);
    }

    public string GetToken() => _token.Length == 0 && RealtimeDatabaseService.IsReady ? _token = Messaging.SenderId : _token;

    public void SetToken(string eToken) => _token = eToken;

    public void EnablePushNotifications() => Messaging.TokenRegistrationOnInitEnabled = true;

    public void DisablePushnotifications() => Messaging.TokenRegistrationOnInitEnabled = false;

    public void RegisterForPushNotifications() => RealtimeDatabaseService.AddAction(() => PromiseCloudScript.Call("RegisterForPush", new PushRegistrationRequest
    {
        DeviceToken = GetToken(),
        SendPushNotificationConfirmation = true,
        ConfirmationMessage = "Push notifications registered successfully",
    }).Done(rejected: OnBackenderror));

    [PostConstruct]
    private void OnInjected() =>
        RealtimeDatabaseService.OnRealtimeDatabaseReady.CatchAndDone(() => RealtimeDatabaseService.AddAction(RegisterForPushNotifications));

    private void OnBackenderror(Exception failure)
    {
        PromiseCloudScript.Call("WritePlayerEvent",
            new PlayerEventRequest { EventName = "Push_Registration_Failed", Body = new() { ["message"] = failure.Report() } });
        OnPushError.Invoke(failure.Message);
    }

    private void OnMessageReceived(PushMessage? message)
    {
        if (message is { MessageId.Length: > 0, Notification: { Body: { } body } notification })
            Log.Guard(() => OnPushMessage.Invoke(body, notification));
    }
}
