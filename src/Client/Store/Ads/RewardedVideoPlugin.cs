using Corvane.Bloomet.Context;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Offers the rewarded video to all contexts: a clip that the game plays itself, with no advertising and no network.</summary>
public sealed class RewardedVideoPlugin : ContextPlugin, IRewardedVideo
{
    /// <summary>The path of the clip's template. It is read when it is first wanted: its scenery would slow down every start.</summary>
    public string clipPath = "";

    private HeroClip? _playing;

    public bool IsReady => !_playing.IsAlive();

    public Promise<ShowResult> Show()
    {
        if (!IsReady || Resources.Load<HeroClip>(clipPath) is not { } template)
            return Promise<ShowResult>.Resolved(ShowResult.Failed);

        // In the active scene, so that it ends when that does.
        _playing = template.Instantiate();
        return _playing.Ended;
    }

    public override Promise BindComponents(StandardContext context)
    {
        context.InjectionBinder.Bind<IRewardedVideo>().ToValue(this).CrossContext();
        return base.BindComponents(context);
    }

    public override void UnbindComponents(StandardContext context) => context.InjectionBinder.Unbind<IRewardedVideo>();
}
