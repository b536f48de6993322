using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>
/// Keeps the ability buttons as large as thumbs need them. To keys and gamepads they only show what is ready, so there they leave more of
/// the view free, except while the player reads and chooses an upgrade.
/// </summary>
public sealed class SizeForThumbs : Behaviour
{
    public MobaAbilityButtonsManager manager = null!;

    public float sizeWithoutThumbs = 0.7f;

    /// <summary>What has to be read at any size of the buttons.</summary>
    public Transform[] words = [];

    protected override void OnFrame()
    {
        // A button that moved away under a finger would lose its tap.
        if (Devices.Touches.Count > 0)
            return;
        var size = Devices.UsesFingers || manager.InUpgradeMode ? 1 : sizeWithoutThumbs;
        Transform.LocalScale = new(size);
        foreach (var word in words)
            word.LocalScale = new(1 / size);
    }
}
