using Corvane.Bloomet.Context;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Offers the data of the run to all contexts.</summary>
public sealed class GameDataContextPlugin : ContextPlugin
{
    private const string CoroutineRunner = "CoroutineRunner";

    public GameDataManager gameData = null!;
    public SkinUtils skinUtils = null!;

    [Stored] public TitleData titleData { get; } = new();
    [Stored] public PlayerAccountData accountData { get; } = new();
    [Stored] public GamePlayConfig gamePlayConfigData { get; } = new();
    [Stored] public AfterSituationReport afterSituation { get; } = new();

    public override Promise BindComponents(StandardContext context)
    {
        // The title data first: whoever hears of a new account finds it there.
        titleData.Enable();
        accountData.Enable();
        PromiseCloudScript.OnGetCatalog.AddListener(gameData.OnGetCatalog);
        context.InjectionBinder.Bind<TitleData>().ToValue(titleData).CrossContext();
        context.InjectionBinder.Bind<PlayerAccountData>().ToValue(accountData).CrossContext();
        context.InjectionBinder.Bind<Behaviour>().ToValue(this).ToName(CoroutineRunner).CrossContext();
        context.InjectionBinder.Bind<GamePlayConfig>().ToValue(gamePlayConfigData).CrossContext();
        context.InjectionBinder.Bind<GameDataManager>().ToValue(gameData).CrossContext();
        context.InjectionBinder.Bind<SkinUtils>().ToValue(skinUtils).CrossContext();
        context.InjectionBinder.Bind<AfterSituationReport>().ToValue(afterSituation).CrossContext();
        context.InjectionBinder.Bind<RequestClaimsTrackerData>().ToSingleton().CrossContext();
        context.InjectionBinder.Bind<SkinSelectSignal>().ToSingleton().CrossContext();
        return base.BindComponents(context);
    }

    public override void UnbindComponents(StandardContext context)
    {
        accountData.Disable();
        titleData.Disable();
        gameData.PromiseLoaded.Abandon("Game Data Manager was unloaded");
        PromiseCloudScript.OnGetCatalog.RemoveListener(gameData.OnGetCatalog);
        context.InjectionBinder.Unbind<Behaviour>();
        context.InjectionBinder.Unbind<GameDataManager>();
        context.InjectionBinder.Unbind<TitleData>();
        context.InjectionBinder.Unbind<PlayerAccountData>();
        context.InjectionBinder.Unbind<GamePlayConfig>();
        context.InjectionBinder.Unbind<RequestClaimsTrackerData>();
        context.InjectionBinder.Unbind<SkinSelectSignal>();
        context.InjectionBinder.Unbind<AfterSituationReport>();
    }
}
