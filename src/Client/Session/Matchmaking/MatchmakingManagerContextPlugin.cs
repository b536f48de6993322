using Corvane.Bloomet.Context;
using Thornmaw.Engine;
using ZindleTools.UI;

namespace Thornmaw.Client;

/// <summary>Offers the time limit for entering a match, the bots' skins and the matchmaking by rating to all contexts.</summary>
public sealed class MatchmakingManagerContextPlugin : ContextPlugin
{
    /// <summary>The name under which the timer is bound. Lobby, matchmaking and loading restart it at each step.</summary>
    public const string ResetBattleTimer = "ResetBattleTimer";

    public MatchmakingManager? MatchmakingManager;
    public TimerToTextRenderer? ResetTimer;

    public override Promise BindComponents(StandardContext context)
    {
        context.InjectionBinder.Bind<MatchmakingManager>().ToValue(MatchmakingManager).CrossContext();
        context.InjectionBinder.Bind<IZindleTimer>().ToValue(ResetTimer).ToName(ResetBattleTimer).CrossContext();
        context.InjectionBinder.Bind<BotSkinChooser>().ToSingleton().CrossContext();
        return base.BindComponents(context);
    }

    public override void UnbindComponents(StandardContext context)
    {
        context.InjectionBinder.Unbind<MatchmakingManager>();
        context.InjectionBinder.Unbind<IZindleTimer>(ResetBattleTimer);
        context.InjectionBinder.Unbind<BotSkinChooser>();
    }
}
