using System.Collections;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using ZindleTools.Utilities;

namespace Thornmaw.Client;

// What a hero's death and return mean to whoever plays it, and to everybody who hears of it.
public sealed unsafe partial class HeroView
{
    private readonly KillNews _banners = new();

    /// <summary>The last reported death's number: one that is predicted, taken back and predicted again counts once.</summary>
    private int _reportedDeath = -1;

    /// <summary>Lets the camera follow the first living hero of the player's team; false when all are dead.</summary>
    public static bool SetCamToTeammate()
    {
        if (LockstepGame.Frame is not { } frame)
            return false;
        var characters = frame.GetAllCharacters();
        while (characters.Next())
        {
            var mate = characters.Current;
            if (mate->CharacterStatus.Team != ViewHelper.localTeam || mate->CharacterStatus.IsDead || mate->CharacterData.Type() != CharacterType.Hero
                || !mate->_entity.EntityRef.TryGetCharacterView(out var view))
                continue;
            CameraController.SetCameraTarget.Invoke(view.Transform);
            return true;
        }
        return false;
    }

    protected override void Death(EventOnCharacterDeath death)
    {
        var dead = Find(EntityRef);
        var killer = Find(death.Sender);
        IsDead = true;
        ShowRing(false);
        var killingHero = ((EntityRef)death.Sender).TryGetCharacterView(out var killerView) ? killerView as HeroView : null;
        if (_banners.IsNew(death))
            KillNotification(dead, killer);
        deathParticlesEffect?.SetKiller(killingHero?.MainRenderer);
        if (LockstepGame.WatchingMatch)
            return;
        var isNews = dead->CharacterStatus.Stats.Deaths != _reportedDeath;
        _reportedDeath = dead->CharacterStatus.Stats.Deaths;
        if (isNews && killingHero is { isLocalPlayer: true } && killingHero != this)
            Report("playerKilled", death, ("character", killingHero.SkinDataAsset?.CatalogItem.ItemId), ("killerName", killingHero.Name),
                ("killedName", PlayerNames.Marked(dead, Name)));
        if (!isLocalPlayer)
            return;
        if (isNews)
            Report("playerDied", death, ("killerName", PlayerNames.Marked(killer, killerView?.Name ?? PlayerNames.Unknown)), ("killedName", Name));
        Haptics.Play(HapticType.MediumImpact);
        Leave();
    }

    protected override void ShowAsDead()
    {
        IsDead = true;
        Vanish();
        ShowRing(false);
        if (isLocalPlayer && !LockstepGame.WatchingMatch)
            Leave();
    }

    protected override void Respawn(EventOnCharacterRespawn? respawn)
    {
        _hasVanished = false;
        base.Respawn(respawn);
        this.TryStopCoroutine(ref _leaving);
        graphicsMap?.SetGraphicsEnabled(IsVisible);
        ShowRing(true);
        infoPortrait.OrNothing()?.SetTimer(0);
        if (deathParticlesEffect != null)
            deathParticlesEffect.Enabled = true;
        if (respawn != null)
            SequenceController?.Play(_respawnSequence, SceneObject, null);
        if (!isLocalPlayer || LockstepGame.WatchingMatch)
            return;
        CameraController.playerDead = false;
        CameraController.SetCameraTarget.Invoke(Transform);
        BrakkaUIMediator.SetUIState.Invoke(UIState.InGame);
    }

    private void Vanish()
    {
        _hasVanished = true;
        graphicsMap?.SetMeshesEnabled(false);
    }

    /// <summary>Called when the player's own hero is dead: after a last look, the camera follows a team mate, or shows the nexus if all have fallen.</summary>
    private void Leave()
    {
        BrakkaUIMediator.SetUIState.Invoke(UIState.Dead);
        DeathTimer.StartDeathTimer.Invoke();
        CameraController.SetCameraTarget.Invoke(null);
        CameraController.playerDead = true;
        targetLastFrame = null;
        AttackTargetReticle.SetAttackTarget.Invoke(null);
        this.RestartCoroutine(SetCamToTeammateRoutine(LockstepGame.Frame!.Rules.VisionAfterDeathDuration.AsFloat), ref _leaving);
    }

    private IEnumerator SetCamToTeammateRoutine(float seconds)
    {
        yield return Wait.Seconds(seconds);
        fowRevealer?.TurnOff();
        var (isFollowing, isAlone) = (false, false);
        // At the end of the match the camera stays with the nexus that has fallen.
        while (GetLockstepGameState() != GameState.Ended)
        {
            // That team mate may fall too, or all may be dead at first.
            if (!isFollowing || CameraController.instance.OrNothing()?.FollowTarget?.GetComponent<HeroView>() is { IsDead: true })
            {
                isFollowing = SetCamToTeammate();
                // Nobody defends the nexus now. Shown only once and not followed, so that the player may look around.
                if (!isFollowing && !isAlone && NexusView.Own is { } nexus)
                {
                    CameraController.SetCameraTarget.Invoke(null);
                    CameraController.instance.OrNothing()?.OverrideLocation(nexus.Transform.Position);
                }
                isAlone = !isFollowing;
            }
            yield return Wait.Seconds(seconds);
        }
    }

    private static void KillNotification(Character* killed, Character* killer)
    {
        if (killed != null && killer != null && killer->CharacterData.Type() == CharacterType.Hero)
            KillNotificationManager.QueueKillMessage.Invoke(PlayerNames.Of(killer), PlayerNames.Of(killed), killer->CharacterStatus.Team);
    }

    private static void Report(string name, EventOnCharacterDeath death, params (string Key, object? Value)[] body)
    {
        var ability = death.Ability.Asset;
        PlayerTelemetry.Report(name, [.. body, ("abilityType", ability?.Type().ToString()), ("abilityName", ability?.PrefabName), ("abilityId", ability?.Id)]);
    }
}
