using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Calls the player's killstreak, or begins to aim it.</summary>
public sealed class KillstreakButtonHandler : AbilityButtonHandler
{
    public MiniMapCameraTap? miniMapCameraTap;

    /// <summary>Asks for a place while the map waits for one.</summary>
    public SceneObject? placeHint;

    private int playerIndex;
    private KillstreakDataAsset? killstreak;
    private bool _confirms;

    /// <summary>The player has called or begun to aim.</summary>
    public static event Action? OnPressKillStreakAbility;

    private bool IsChoosingPlace => miniMapCameraTap.IsAlive() && miniMapCameraTap is { IsMapOpen: true, Host: not null };

    public override void ClearInput() => manager.OrNothing()?.SetAbilityInput(abilityIndex, false);

    public void ButtonClick()
    {
        if (!IsInteractable)
            return;
        killstreak ??= GetKillstreakData();
        if (killstreak == null)
        {
            Log.Error("Killstreak is null, button can't open targeting UI", this);
            return;
        }
        killstreak.TargetingUI(playerIndex, miniMapCameraTap);
        OnPressKillStreakAbility?.Invoke();
    }

    /// <summary>The key or gamepad button goes down. On the open map the same press says that the place is right.</summary>
    public void KeyDown() => _confirms = IsChoosingPlace;

    /// <summary>
    /// It calls on the way up, or the press would confirm a place at once. One that has confirmed a place asks for no other: it may end
    /// before the match has answered, while the killstreak still seems charged.
    /// </summary>
    public void KeyUp()
    {
        if (!_confirms)
            ButtonClick();
    }

    public KillstreakDataAsset? GetKillstreakData()
    {
        var seat = LockstepGame.RelayPlayerToLockstepPlayer?.Invoke(MatchServices.Relay?.LocalPlayer) ?? default;
        playerIndex = seat.IsValid ? seat : 0;
        return Looks.Of<KillstreakDataAsset>(LockstepGame.RuntimeConfig?.aiPlayers?.ElementAtOrDefault(playerIndex)?.KillstreakData.Instance);
    }

    protected override void OnFrame() => placeHint.OrNothing()?.SetActive(IsChoosingPlace);
}
