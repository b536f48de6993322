using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Calls the player's killstreak, or begins to aim it.</summary>
public sealed class KillstreakButtonHandler : AbilityButtonHandler
{
    public MiniMapCameraTap? miniMapCameraTap;

    /// <summary>Shown while the player has to choose a place on the map.</summary>
    public SceneObject? placeHint;

    private int playerIndex;
    private KillstreakDataAsset? killstreak;
    private bool _confirms;

    /// <summary>Raised when the player calls a killstreak or begins to aim it.</summary>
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

    /// <summary>The key or gamepad button goes down. On the open map this press confirms the place.</summary>
    public void KeyDown() => _confirms = IsChoosingPlace;

    /// <summary>
    /// The killstreak is called on release, or the same press would also confirm a place. The release of a press that has
    /// confirmed one does nothing: until the match answers, the killstreak still seems charged and would be called again.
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
