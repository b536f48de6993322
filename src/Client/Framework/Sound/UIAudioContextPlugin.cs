using Corvane.Bloomet.Context;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Offers the sounds of the interface to all contexts.</summary>
public sealed class UIAudioContextPlugin : ContextPlugin
{
    private readonly UIAudioManager audioManager = new();

    public override Promise BindComponents(StandardContext context)
    {
        context.InjectionBinder.Bind<UIAudioManager>().ToValue(audioManager).ToSingleton().CrossContext();
        Scenes.ActiveChanged += audioManager.OnSceneChanged;
        audioManager.FindAudioSource();
        return base.BindComponents(context);
    }

    public override void UnbindComponents(StandardContext context)
    {
        Scenes.ActiveChanged -= audioManager.OnSceneChanged;
        context.InjectionBinder.Unbind<UIAudioManager>();
    }
}
