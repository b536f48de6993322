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

    /// <summary>The player has called or begun to aim.</summary>
    public static event Action? OnPressKillStreakAbility;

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

    public KillstreakDataAsset? GetKillstreakData()
    {
        var seat = LockstepGame.RelayPlayerToLockstepPlayer?.Invoke(MatchServices.Relay?.LocalPlayer) ?? default;
        playerIndex = seat.IsValid ? seat : 0;
        return Looks.Of<KillstreakDataAsset>(LockstepGame.RuntimeConfig?.aiPlayers?.ElementAtOrDefault(playerIndex)?.KillstreakData.Instance);
    }

    protected override void OnFrame() =>
        placeHint.OrNothing()?.SetActive(miniMapCameraTap.IsAlive() && miniMapCameraTap is { IsMapOpen: true, Host: not null });
}
