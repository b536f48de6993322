using Thornmaw.Engine;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>The overlay that covers the wait for a chest, and shows contents that no claim reveals.</summary>
public sealed class ChestRewardView : View
{
    public SceneObject ChestRewardVisual = null!;
    public SceneObject ChestRewardInfo = null!;
    public SceneObject ChestLoadingUI = null!;
    public Button ConfirmChestRecievedButton = null!;
    public RewardChestUIAnimator rewardChestUIAnimator = null!;
}
