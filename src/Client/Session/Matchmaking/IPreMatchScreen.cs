namespace Thornmaw.Client;

/// <summary>What matchmaking asks of the screen that runs it.</summary>
public interface IPreMatchScreen
{
    /// <summary>The item id of the skin that the player has readied with, if any.</summary>
    string? ApprovedSkinId { get; }

    /// <summary>The time to choose is over: approves a skin if the player has not.</summary>
    void ForceCharacterSelection();

    /// <summary>Somebody else in the group has got the approved skin.</summary>
    void ChooseAnotherSkin();

    /// <summary>The player is in the room and may tell the others so.</summary>
    void ReadyForGame();

    /// <summary>Everybody is ready.</summary>
    void StartGame();

    void SetStatusText(string text);

    /// <param name="index">0 for the squad's second seat, 1 for its third.</param>
    void SetInviteLabel(int index, string text);
}
