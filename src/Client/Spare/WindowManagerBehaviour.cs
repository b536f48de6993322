using Thornmaw.Engine;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>Lets controls in scene files show and hide windows by name, and can keep one window of its own open.</summary>
public sealed class WindowManagerBehaviour : View, IOnShow, IOnHide
{
    [Stored] private string m_windowName = "";
    [Stored] private bool m_isVisible;

    [Inject] public WindowManager WindowManager { get; set; } = null!;

    /// <summary>The name of the object unless another is set.</summary>
    public string WindowName => m_windowName == "" ? m_windowName = Name : m_windowName;

    public bool IsVisible
    {
        get => m_isVisible;
        set
        {
            if (m_isVisible == value)
                return;
            m_isVisible = value;
            WhenLoaded(Refresh);
        }
    }

    public override void Loaded()
    {
        base.Loaded();
        Refresh();
    }

    public void ShowWindow(string windowName)
    {
        m_windowName = windowName;
        IsVisible = true;
    }

    public void HideWindow(string windowName) => WhenLoaded(() => WindowManager.WindowHide(windowName));

    public void ForceHideWindow(string windowName) => WhenLoaded(() => WindowManager.WindowHide(windowName, true));

    public void HideAllWindows() => WhenLoaded(() => WindowManager.HideAll());

    public void ForceHideAllWindows() => WhenLoaded(() => WindowManager.HideAll(true));

    /// <summary>Shows or hides the window, as <see cref="IsVisible"/> says.</summary>
    public void Refresh()
    {
        if (WindowName == "")
            return;
        WhenLoaded(() =>
        {
            if (m_isVisible)
                WindowManager.WindowShow(WindowName);
            else
                WindowManager.WindowHide(WindowName, true);
        });
    }

    public void OnShowWindow()
    {
        if (WindowName != "" && WindowManager?.IsActive(WindowName) == true)
            m_isVisible = true;
    }

    public void OnHideWindow()
    {
        if (WindowName != "" && WindowManager?.IsActive(WindowName) == false)
            m_isVisible = false;
    }

    // The window manager is injected only when the view has loaded.
    private void WhenLoaded(Action action) => whenLoaded.Then(action).CatchAndDone();
}
