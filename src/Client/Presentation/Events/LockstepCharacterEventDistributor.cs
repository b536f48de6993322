using Thornmaw.Simulation;
using ZindleTools.Events;

namespace Thornmaw.Client;

/// <summary>Forwards the events of characters.</summary>
public sealed class LockstepCharacterEventDistributor : LockstepEntityEventDistributor
{
    public ZindleEventOnCharacterAppliedUpgrade OnAppliedUpgrade = new();
    public ZindleEventOnCharacterAssist OnAssist = new();
    public ZindleEventOnCharacterCanUpgrade OnCanUpgrade = new();
    public ZindleEventOnCharacterDamaged OnDamaged = new();
    public ZindleEventOnCharacterDeath OnDeath = new();
    public ZindleEventOnCharacterHit OnHit = new();
    public ZindleEventOnCharacterRespawn OnRespawn = new();

    protected override void OnEnabled()
    {
        this.Listen<EventOnCharacterAppliedUpgrade>(Tell);
        this.Listen<EventOnCharacterAssist>(Tell);
        this.Listen<EventOnCharacterCanUpgrade>(Tell);
        this.Listen<EventOnCharacterDamaged>(Tell);
        this.Listen<EventOnCharacterDeath>(Tell);
        this.Listen<EventOnCharacterHit>(Tell);
        this.Listen<EventOnCharacterRespawn>(Tell);
    }

    private void Tell(EventOnCharacterAppliedUpgrade raised)
    {
        if (IsForUs(raised.Character))
            OnAppliedUpgrade.Invoke(raised);
    }

    private void Tell(EventOnCharacterAssist raised)
    {
        if (IsForUs(raised.Character))
            OnAssist.Invoke(raised);
    }

    private void Tell(EventOnCharacterCanUpgrade raised)
    {
        if (IsForUs(raised.Character))
            OnCanUpgrade.Invoke(raised);
    }

    private void Tell(EventOnCharacterDamaged raised)
    {
        if (IsForUs(raised.Character))
            OnDamaged.Invoke(raised);
    }

    private void Tell(EventOnCharacterDeath raised)
    {
        if (IsForUs(raised.Character))
            OnDeath.Invoke(raised);
    }

    private void Tell(EventOnCharacterHit raised)
    {
        if (IsForUs(raised.Character))
            OnHit.Invoke(raised);
    }

    private void Tell(EventOnCharacterRespawn raised)
    {
        if (IsForUs(raised.Character))
            OnRespawn.Invoke(raised);
    }

    public sealed class ZindleEventOnCharacterAppliedUpgrade : ZindleEvent<EventOnCharacterAppliedUpgrade>;
    public sealed class ZindleEventOnCharacterAssist : ZindleEvent<EventOnCharacterAssist>;
    public sealed class ZindleEventOnCharacterCanUpgrade : ZindleEvent<EventOnCharacterCanUpgrade>;
    public sealed class ZindleEventOnCharacterDamaged : ZindleEvent<EventOnCharacterDamaged>;
    public sealed class ZindleEventOnCharacterDeath : ZindleEvent<EventOnCharacterDeath>;
    public sealed class ZindleEventOnCharacterHit : ZindleEvent<EventOnCharacterHit>;
    public sealed class ZindleEventOnCharacterRespawn : ZindleEvent<EventOnCharacterRespawn>;
}
