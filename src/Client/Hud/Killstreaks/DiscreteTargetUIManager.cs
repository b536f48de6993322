using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Shows targets as a row of portraits to choose from.</summary>
public sealed class DiscreteTargetUIManager : Behaviour, ITargetUIHoster
{
    public Text? Title;

    /// <summary>Enabled while the picker is open.</summary>
    public Canvas? canvas;

    public Button? closeButton;
    public DiscreteTargetUIButton? ButtonTemplate;
    public Transform? buttonLayout;

    /// <summary>Closed by the picker, which it would cover.</summary>
    public MiniMapCameraTap? map;

    private readonly List<DiscreteTargetUIButton> poolAlloc = [];
    private ITargetUIHost? m_host;

    public event Action<bool>? OnActiveChanged;

    public ITargetUIHost? Host
    {
        get => m_host;
        set
        {
            m_host = value;
            Refresh();
        }
    }

    public void Refresh()
    {
        if (m_host == null)
        {
            CloseUI();
            return;
        }
        UpdateTitleUI();
        ClearButtons();
        Refresh_Buttons();
    }

    public void OpenUI()
    {
        map.OrNothing()?.CloseMinimap();
        canvas!.Enabled = true;
        Refresh();
        SelectFirst();
    }

    public void CloseUI()
    {
        canvas!.Enabled = false;
        KeyChoice.End();
    }

    public void SignalCloseHost() => m_host?.UnHost();

    protected override void OnEnabled()
    {
        if (!this.TryActivateHoster())
        {
            SceneObject.SetActive(false);
            return;
        }
        canvas!.Enabled = false;
        OnActiveChanged?.Invoke(true);
        closeButton?.OnClick.AddListener(SignalCloseHost);
    }

    protected override void OnDisabled()
    {
        if (!this.DeactivateHoster())
            return;
        closeButton?.OnClick.RemoveListener(SignalCloseHost);
        OnActiveChanged?.Invoke(false);
    }

    protected override void OnFrame()
    {
        if (m_host == null)
            return;
        // A target may fall while the player still chooses, and loses the selection then.
        foreach (var button in poolAlloc)
            button.RefreshUI();
        if (EventSystem.Current?.SelectedObject is null)
            SelectFirst();
        if (Devices.Player(0).ButtonDown("CancelAim") || ViewHelper.localPlayerView.OrNothing() is { IsDead: true })
            SignalCloseHost();
    }

    private void SelectFirst() => KeyChoice.Begin(poolAlloc.Find(static button => button.Host?.IsInteractible == true));

    private void UpdateTitleUI()
    {
        var title = m_host?.UITitle ?? "";
        if (Title != null && Title.Value != title)
            Title.Value = title;
    }

    /// <summary>Buttons without a target hide themselves.</summary>
    private void ClearButtons()
    {
        poolAlloc.Clear();
        buttonLayout!.SceneObject.GetComponentsInChildren(poolAlloc);
        foreach (var button in poolAlloc)
            button.Host = null;
        poolAlloc.Clear();
    }

    private void Refresh_Buttons()
    {
        foreach (var target in m_host!.Targets)
        {
            var button = PoolController.SpawnInstance(ButtonTemplate!, buttonLayout);
            button.Host = target;
            poolAlloc.Add(button);
            PoolController.Activate(button);
        }
    }
}
