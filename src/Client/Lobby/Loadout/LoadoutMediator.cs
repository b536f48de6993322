using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Stores the loadout whenever its window closes.</summary>
public sealed class LoadoutMediator : WindowMediator, IOnShow, IOnHide
{
    private bool _isOpen;

    [Inject] public LoadoutView View { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public WindowManager WindowManager { get; set; } = null!;
    [Inject] public SetElementVisibleSignal SetElementVisibleSignal { get; set; } = null!;
    [Inject] public UIAudioManager Audio { get; set; } = null!;

    public void OnShowWindow()
    {
        if (!_isOpen)
            Play(View.windowOpenSound);
        _isOpen = true;
        View.KillstreakButtonPage?.SetActive(PlayerAccountData.Inventory.Exists(item => item.ItemClass == LoadoutConfig.Killstreak));
        if (PlayerAccountData.GamesPlayed > 0)
            View.HeroHint?.Value = "Your hero for the next battle. You can still switch just before it starts.";
    }

    public void OnHideWindow()
    {
        if (Save())
            Play(View.windowCloseSound);
    }

    protected override void OnRegister()
    {
        Listen(SetElementVisibleSignal, OnSetElementVisible, Until.Destroyed);
        View.SetReady();
    }

    protected override void OnDisabled() => Save();

    protected override void OnRemove() => Save();

    private bool Save()
    {
        if (!_isOpen)
            return false;
        _isOpen = false;
        PlayerAccountData.SaveLoadout();
        return true;
    }

    private void OnSetElementVisible(string element, bool isVisible)
    {
        if (element == MenuElements.UpgradeStats && isVisible)
            WindowManager.WindowHide(MenuWindows.Loadout);
    }

    private void Play(AudioClip? sound)
    {
        if (sound != null)
            Audio.SendPlayRequest(sound);
    }
}
