using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>The figures of one member of a squad, and the leader's button to remove them.</summary>
public sealed class SquadStats : Behaviour, IuiLoader<BrakkaPlayerUIContract>, IPoolable
{
    public PlayerFiguresUILoader Figures = null!;
    public Button KickPlayerButton = null!;

    private BrakkaPlayerUIContract? m_contract;

    public bool IsActive => m_contract is not null;

    public void LoadToUI(BrakkaPlayerUIContract? member)
    {
        m_contract = member;
        Figures.LoadToUI(member);
        Figures.SceneObject.SetActive(member is not null);
        KickPlayerButton.SceneObject.SetActive(member is { isKickable: true });
    }

    void IPoolable.Activate() { }

    void IPoolable.Deactivate() => LoadToUI(null);

    protected override void OnEnabled() => Listen(KickPlayerButton.OnClick, () => m_contract?.OnClickKickPlayer?.Invoke(m_contract));
}
