using System.Collections;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>
/// Moves the chest that the template "chests/Picture" shows. A movement begins inside the call; the routine that comes
/// back only waits for its end, and may be stepped once a frame or dropped.
/// </summary>
public interface IChestAnimator
{
    Animator? GetCurrentChestAnimator();

    /// <summary>Puts the chest of a rarity in place of the current one, out of sight above the picture.</summary>
    IEnumerator ShowChest(ChestRarity chest);

    void HideChest();

    IEnumerator LandChest();

    /// <summary>Opens the chest, with or without the movement, or shows it closed.</summary>
    IEnumerator OpenChest(bool open, bool animate);

    /// <summary>Takes the chest out of sight again.</summary>
    IEnumerator ResetChest();
}
