using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Opens and closes the pre-match screen together with its background.</summary>
public sealed class MatchMakingMediator : WindowMediator
{
    [Inject] public MatchMakingView View { get; set; } = null!;
    [Inject] public WindowManager WindowManager { get; set; } = null!;

    protected override void OnRegister()
    {
        (View.OnShow, View.OnHide) = (Show, Hide);
        View.SetReady();
    }

    private void Show()
    {
        View.Background.SetActive(true);
        WindowManager.WindowShow(MenuWindows.PreMatch);
    }

    private void Hide()
    {
        WindowManager.WindowHide(MenuWindows.PreMatch);
        View.Background.SetActive(false);
    }
}
