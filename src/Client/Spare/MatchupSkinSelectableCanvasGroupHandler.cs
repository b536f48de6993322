using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Active while the player still has to choose a skin for the coming match.</summary>
public sealed class MatchupSkinSelectableCanvasGroupHandler : TwoStateCanvasGroupHandler
{
    [Inject] public MatchMakingService? MatchMakingService { get; set; }

    public void SetActiveState(bool active) => SetActive(active);

    public bool IsInSkinSelectPhase() => MatchMakingService?.InSkinSelectPhase() ?? false;

    public bool IsSkinSelected() => !string.IsNullOrEmpty(MatchMakingService?.GetCurrentSkinId());

    protected override void OnFrame() => SetActive(IsInSkinSelectPhase() && !IsSkinSelected());
}
