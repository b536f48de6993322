using System.Collections;
using Thornmaw.Engine;
using ZindleTools.Utilities;

namespace Thornmaw.Client;

/// <summary>Shows a small picture large when it is pressed, with a prompt that pulses until the player goes on.</summary>
public sealed class PreviewImageBehaviour : Behaviour
{
    [Stored] private Button? m_previewButton;
    [Stored] private Button? m_closeButton;
    [Stored] private Image? m_pip;
    [Stored] private Image? m_previewScreen;
    [Stored] private CanvasGroup? m_screenGroup;
    [Stored] private CanvasGroup? m_continueGroup;
    private Routine? previewHandle;
    private bool keepPreview;

    public void OnClickPreview() => this.RestartCoroutine(Preview(), ref previewHandle);

    public void OnClickClose() => keepPreview = false;

    protected override void OnEnabled()
    {
        m_previewButton!.OnClick.AddListener(OnClickPreview);
        m_closeButton!.OnClick.AddListener(OnClickClose);
    }

    protected override void OnDisabled()
    {
        this.TryStopCoroutine(ref previewHandle);
        Hide();
        m_previewButton!.OnClick.RemoveListener(OnClickPreview);
        m_closeButton!.OnClick.RemoveListener(OnClickClose);
    }

    private IEnumerator Preview()
    {
        var (screen, prompt) = (m_screenGroup!, m_continueGroup!);
        keepPreview = true;
        m_previewScreen!.Sprite = m_pip!.Sprite;
        (prompt.Alpha, prompt.BlocksRaycasts, prompt.Interactable) = (0, true, true);
        (screen.Alpha, screen.BlocksRaycasts, screen.Interactable) = (0, true, false);
        for (; screen.Alpha < 0.98f; screen.Alpha += Clock.SmoothFrameTime)
            yield return null;
        (screen.Alpha, screen.Interactable) = (1, true);
        EventSystem.Current?.Select(m_closeButton!.SceneObject);
        for (var time = 0f; keepPreview; time += Clock.SmoothFrameTime)
        {
            prompt.Alpha = 0.5f - 0.5f * MathF.Cos(time);
            yield return null;
        }
        prompt.Alpha = 0;
        for (; screen.Alpha > 0.02f; screen.Alpha -= Clock.SmoothFrameTime)
            yield return null;
        Hide();
    }

    private void Hide()
    {
        WindowManager.ToggleCanvasGroup(m_screenGroup!, false);
        WindowManager.ToggleCanvasGroup(m_continueGroup!, false);
    }
}
