using Corvane.Bloomet.Context;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Offers telemetry to all contexts, and notes the launch, the sign-in and the windows that the player opens.</summary>
public sealed class TelemetryContexPlugin : ContextPlugin
{
    private TelemetryService telemetryService = null!;

    public override Promise BindComponents(StandardContext context)
    {
        telemetryService = new TelemetryService(new ServerEventLog(context.InjectionBinder.GetInstance<ServerConnection>()));
        context.InjectionBinder.Bind<TelemetryService>().ToValue(telemetryService).CrossContext();
        return base.BindComponents(context);
    }

    public override Promise AfterBind(StandardContext context)
    {
        context.InjectionBinder.GetInstance<TelemetryService>().WriteTelemEvent("Game Launched", null);
        telemetryService.RealtimeDatabaseService!.OnRealtimeDatabaseReady.CatchAndDone(OnUserLogin);
        return base.AfterBind(context);
    }

    public override void UnbindComponents(StandardContext context)
    {
        context.InjectionBinder.Unbind<TelemetryService>();
        WindowManager.OnWindowEvent -= telemetryService.AnalyzeWindowEvents;
    }

    private void OnUserLogin()
    {
        WindowManager.OnWindowEvent += telemetryService.AnalyzeWindowEvents;
        telemetryService.TitleData!.PromiseLoaded.CatchAndDone(() => telemetryService.WriteTelemEvent("User_Login_Success", null));
    }
}
