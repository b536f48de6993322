using Corvane.Bloomet.Context;
using Thornmaw.Engine;
using Vexil.extensions.signal;

namespace Thornmaw.Client;

/// <summary>Offers the chest rig, its services and its signals to all contexts: the menu, the tutorial and a match's report share them.</summary>
public sealed class ChestCameraContext : ContextPlugin
{
    public const string IconMapName = "ChestIconMap";
    public const string ChestMapName = "ChestMap";
    public const string CameraName = "ChestCamera";

    public RewardIconDictionary chestIconMap = new();
    public AnimatorDictionary chestMap = new();
    public Camera chestCamera = null!;

    public override Promise BindComponents(StandardContext context)
    {
        var binder = context.InjectionBinder;
        binder.Bind<AnimatorDictionary>().ToValue(chestMap).ToName(ChestMapName).CrossContext();
        binder.Bind<RewardIconDictionary>().ToValue(chestIconMap).ToName(IconMapName).CrossContext();
        binder.Bind<Camera>().ToValue(chestCamera).ToName(CameraName).CrossContext();
        binder.Bind<IChestAnimator>().ToValue(new ChestProxyService(chestMap)).CrossContext();
        binder.Bind<RequestClaimsTrackerData>().ToSingleton().CrossContext();
        binder.Bind<AfterSituationReport>().ToValue(new AfterSituationReport()).CrossContext();
        Share<SetRewardScreenVisibleSignal>();
        Share<SetRewardChestVisibleSignal>();
        Share<OnRequestChestSuccessSignal>();
        Share<ShowChestRewardItemsSignal>();
        Share<OnRequestChestErrorSignal>();
        return base.BindComponents(context);

        void Share<TSignal>() where TSignal : BaseSignal => binder.Bind<TSignal>().ToSingleton().CrossContext();
    }

    public override void UnbindComponents(StandardContext context)
    {
        var binder = context.InjectionBinder;
        binder.Unbind<AnimatorDictionary>(ChestMapName);
        binder.Unbind<RewardIconDictionary>(IconMapName);
        binder.Unbind<Camera>(CameraName);
        binder.Unbind<IChestAnimator>();
        binder.Unbind<RequestClaimsTrackerData>();
        binder.Unbind<AfterSituationReport>();
        binder.Unbind<SetRewardScreenVisibleSignal>();
        binder.Unbind<SetRewardChestVisibleSignal>();
        binder.Unbind<OnRequestChestSuccessSignal>();
        binder.Unbind<ShowChestRewardItemsSignal>();
        binder.Unbind<OnRequestChestErrorSignal>();
    }
}
