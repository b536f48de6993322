using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>A part of a player's card that is drawn again whenever that player's presence changes.</summary>
public abstract class PlayerCardLoader : Behaviour, IuiLoader<BrakkaPlayerUIContract>
{
    private PlayerReference? _followed;

    public BrakkaPlayerUIContract? Contract { get; private set; }

    public void LoadToUI(BrakkaPlayerUIContract? contract)
    {
        Contract = contract;
        Follow(IsActiveAndEnabled ? contract?.playerReference : null);
        Redraw();
    }

    protected abstract void Redraw();

    protected override void OnEnabled()
    {
        if (Contract is not null)
            LoadToUI(Contract);
    }

    protected override void OnDisabled() => Follow(null);

    private void Follow(PlayerReference? player)
    {
        _followed?.OnChange.RemoveListener(OnPresenceChanged);
        _followed = player;
        _followed?.OnChange.AddListener(OnPresenceChanged);
    }

    private void OnPresenceChanged(PlayerReference player) => Redraw();
}
