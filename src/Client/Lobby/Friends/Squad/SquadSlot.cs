using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>One seat of a squad. It stays in place when it is empty.</summary>
public sealed class SquadSlot : PlayerCardLoader, IPoolable
{
    public Text NickName = null!;
    public Text playerStatusText = null!;

    /// <summary>What is shown only while somebody has the seat.</summary>
    public SceneObject playerStatus = null!;

    public bool IsActive { get; private set; }

    public void Activate() => IsActive = true;

    public void Deactivate()
    {
        LoadToUI(null);
        IsActive = false;
    }

    protected override void Redraw()
    {
        NickName.Value = Contract?.profile.GetUsername() ?? "";
        playerStatus.SetActive(Contract is not null);
        playerStatusText.Value = Contract is not { squadReference: { } squad, playerReference: var player } ? ""
            : player.SquadId == squad.SquadID ? "IN PARTY"
            : squad.HasSeat(player.BackendId) ? "INVITED"
            : "";
    }
}
