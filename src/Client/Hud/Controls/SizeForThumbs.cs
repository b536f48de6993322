using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>
/// Keeps the ability buttons large enough for thumbs. With keys or a gamepad they only show what is ready, so they are smaller
/// and leave more of the view free, except while the player chooses an upgrade.
/// </summary>
public sealed class SizeForThumbs : Behaviour
{
    public MobaAbilityButtonsManager manager = null!;

    public float sizeWithoutThumbs = 0.7f;

    /// <summary>Texts that keep their size, so that they can be read on smaller buttons too.</summary>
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
