using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Counts down until the local hero comes back.</summary>
public sealed unsafe class DeathTimer : Behaviour
{
    public NumberDisplay numberDisplay = null!;

    private bool countingDown;

    public static BrakkaAction StartDeathTimer { get; } = new();

    public void StartTimer() => countingDown = true;

    protected override void OnCreated() => StartDeathTimer.AddListener(StartTimer);

    protected override void OnDestroyed() => StartDeathTimer.RemoveListener(StartTimer);

    protected override void OnFrame()
    {
        if (!countingDown)
            return;
        var hero = ViewHelper.GetLocalLockstepCharacter();
        if (hero == null)
            return;
        var left = hero->CharacterStatus.RespawnTimer;
        countingDown = left > 0;
        numberDisplay.DisplayNumber(countingDown ? (int)MathF.Ceiling(left.AsFloat) : 0);
    }
}
