using Thornmaw.Engine;

namespace Thornmaw.Client;

// A mission that is read, slide by slide.
public sealed partial class MissionsMediator
{
    private CampaignDataAsset? _slideshow;
    private int _slideIndex;

    private void ListenToSlideshow()
    {
        Listen(View.SlideshowNextButton.OnClick, () => ShowSlide(_slideIndex + 1), Until.Destroyed);
        Listen(View.SlideshowPreviousButton.OnClick, () => ShowSlide(_slideIndex - 1), Until.Destroyed);
        Listen(View.ExitSlideshowButton.OnClick, () => ShowSlideshow(false), Until.Destroyed);
    }

    private void OpenSlideshow(CampaignDataAsset mission)
    {
        if (!_isShown)
            SetElementVisibleSignal.Dispatch(MenuElements.Missions, true);
        _slideshow = mission;
        ShowSlide(0);
        ShowSlideshow(true);
    }

    private void ShowSlideshow(bool on)
    {
        View.SlideShowMissionCanvas.SceneObject.SetActive(on);
        WindowManager.ToggleCanvasGroup(View.MissionsPanel, !on);
        View.CloseButton.Interactable = !on;
    }

    private void ShowSlide(int index)
    {
        if (_slideshow is not { } mission || mission.Slides.ElementAtOrDefault(index) is not { } slide)
            return;
        _slideIndex = index;
        var isLast = index == mission.Slides.Length - 1;
        (View.SlideTitleText.Value, View.SingleSlideLayoutParagraph.Value) = (slide.SlideTitle, slide.SlideParagraph);
        (View.SingleSlideImage.Sprite, View.SlideNumber.Value) = (slide.SlideImage, $"{index + 1} / {mission.Slides.Length}");
        View.SlideshowPreviousButton.SceneObject.SetActive(index > 0);
        View.SlideshowNextButton.SceneObject.SetActive(!isLast);
        if (isLast)
            ChangeProgress(progress => (progress[mission.Guid] = progress.GetValueOrDefault(mission.Guid) ?? new()).EpisodesCompleted = 1);
    }
}
