using System.Collections;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Lets the player's own hero comment on the match, and plays the music of its beginning and its end.</summary>
public sealed unsafe class VoiceOverController : Behaviour
{
    public AudioSource? VoiceSource;

    /// <summary>Its clip is the music of the intro at first.</summary>
    public AudioSource? musicSource;

    public AudioClip? winMusic;
    public AudioClip? defeatMusic;

    /// <summary>Follows the music of victory or defeat, while the player reads the report.</summary>
    public AudioClip? reportMusic;

    /// <summary>Seconds until the fanfare has died away.</summary>
    public float reportMusicDelay = 8;

    public VoiceOverConfig GameIntroVoiceId = new("OnGameIntro", 1);
    public VoiceOverConfig GameStartVoiceId = new("OnGameStart", 2);
    public VoiceOverConfig RespawnVoicedId = new("OnRespawn", 5);
    public VoiceOverConfig RespawnAdvantageVoicedId = new("OnRespawnAdvantage", 6);
    public VoiceOverConfig OpponentKilledVoiceId = new("OnKillEnemyPlayer", 10, 1.5f);
    public VoiceOverConfig ObjectiveCompleteVoiceId = new("OnObjectiveComplete", 20, 1.5f);
    public VoiceOverConfig KillstreakVoiceId = new("OnEnemyOffensiveKillstreak", 25);
    public VoiceOverConfig NexusAttackedVoiceId = new("OnAlliedNexusUnderAttack", 40);
    public VoiceOverConfig PlayerWinVoiceId = new("OnGameWin", 50, 3);
    public VoiceOverConfig PlayerDeathVoicedId = new("OnPlayerDeath", 100);

    /// <summary>Seconds after a line in which only a more important one is said.</summary>
    public float LowerPriorityVoiceCooldown = 12;

    private EntityPrefabRoot? m_prefabRoot;
    private CharacterDataAsset? m_character;
    private int currentPriority = -1;
    private DateTime lastAudio = DateTime.MinValue;

    public EntityPrefabRoot? PrefabRoot => m_prefabRoot ??= GetComponent<EntityPrefabRoot>();
    public CharacterDataAsset? CharacterAsset => m_character ??= Hero == null ? null : Looks.Of<CharacterDataAsset>(Hero->CharacterData);

    private Character* Hero => PrefabRoot == null ? null : Find(PrefabRoot.EntityRef);
    private bool IsLocalPlayer => ViewHelper.IsLocalPlayer(PrefabRoot);
    private bool IsLocalAndAlive => IsLocalPlayer && Hero != null && !Hero->CharacterStatus.IsDead;

    /// <summary>Lines never queue: one that may not be said now is dropped, and so is one about what happened before a rejoin.</summary>
    public void PlayVoice(VoiceOverConfig line)
    {
        if (!IsLocalPlayer || VoiceSource == null || PlayerAFKUI.IsCatchingUp)
            return;
        var now = Clock.UtcNow;
        if (currentPriority >= line.priority && (VoiceSource.IsPlaying || (now - lastAudio).TotalSeconds < LowerPriorityVoiceCooldown))
            return;
        if (CharacterAsset?.TryGetVoice(line.voiceId, out var clip) != true)
            return;
        (lastAudio, currentPriority) = (now, line.priority);
        VoiceSource.Stop();
        // The pitch varies, because a line is heard many times in a match.
        (VoiceSource.Clip, VoiceSource.Pitch) = (clip, Dice.Range(0.95f, 1.05f));
        VoiceSource.PlayDelayed(line.playDelay);
    }

    /// <summary>Plays a clip, or the one that the source has. The scene's own music is quieter meanwhile.</summary>
    public void PlayMusicGame(AudioSource? source, AudioClip? clip = null)
    {
        if (!IsLocalPlayer || source == null)
            return;
        source.Clip = clip ?? source.Clip;
        source.Play();
        if (AudioService.Runner.OrNothing() is { IsActiveAndEnabled: true } runner)
            runner.StartRoutine(AudioService.StepBackFor(source));
    }

    public void StopMusicGame(AudioSource? source)
    {
        if (IsLocalPlayer)
            source?.Stop();
    }

    protected override void OnEnabled()
    {
        // The view may be created in the middle of a tick; LateBind also delivers what that tick has raised already.
        var frame = LockstepGame.Frame;
        frame.LateBind<EventOnGameStart>(this, OnGameStart);
        frame.LateBind<EventOnCharacterDeath>(this, OnPlayerDeath);
        frame.LateBind<EventOnGameEnded>(this, OnGameWin);
        frame.LateBind<EventOnCharacterDeath>(this, OnKillEnemyPlayer);
        frame.LateBind<EventKillstreakSpawnedEvent>(this, OnEnemyKillstreak);
        frame.LateBind<EventOnNexusAttacked>(this, OnAlliedNexusUnderAttack);
        frame.LateBind<EventOnShieldGenDestroyed>(this, OnShieldGenDestroyed);
        frame.LateBind<EventOnGateDestroyed>(this, OnGateDestroyed);
        frame.LateBind<EventOnCampBoostGranted>(this, OnCampBoostGranted);
        frame.LateBind<EventOnCharacterRespawn>(this, OnRespawn);
    }

    protected override void OnFirstFrame() => StartRoutine(AwaitIntro());

    private static Character* Find(EntityRef entity) => LockstepGame.Frame is { } frame ? frame.GetCharacter(entity) : null;

    private IEnumerator AwaitIntro()
    {
        // A view is listed once the match has left its setup, and knows by then whether it is the player's.
        while (PlayerAFKUI.IsCatchingUp || PrefabRoot != null && !ViewHelper.EntityRefToCharacterView.ContainsKey(PrefabRoot.EntityRef))
            yield return null;
        OnGameIntro();
    }

    private void OnGameIntro()
    {
        // Whoever comes back into a match has missed its beginning.
        if (!IsLocalAndAlive || CharacterView.GetLockstepGameState() != GameState.Intro)
            return;
        PlayVoice(GameIntroVoiceId);
        PlayMusicGame(musicSource);
    }

    private void OnGameStart(EventOnGameStart start)
    {
        if (!IsLocalAndAlive)
            return;
        PlayVoice(GameStartVoiceId);
        StopMusicGame(musicSource);
    }

    private void OnPlayerDeath(EventOnCharacterDeath death)
    {
        if (PrefabRoot?.EntityRef == (EntityRef)death.Character)
            PlayVoice(PlayerDeathVoicedId);
    }

    private void OnKillEnemyPlayer(EventOnCharacterDeath death)
    {
        if (!IsLocalAndAlive || PrefabRoot!.EntityRef != (EntityRef)death.Sender)
            return;
        var victim = Find(death.Character);
        if (victim != null && victim->CharacterData is HeroData && victim->CharacterStatus.Team != ViewHelper.localTeam)
            PlayVoice(OpponentKilledVoiceId);
    }

    private void OnRespawn(EventOnCharacterRespawn respawn)
    {
        if (!IsLocalAndAlive || PrefabRoot!.EntityRef != (EntityRef)respawn.Character)
            return;
        // Forgets the priority of the death line, which would hold back every line in the first seconds of the new life.
        currentPriority = -1;
        var lead = ObjectivesDestroyedBy(ViewHelper.blueHeroViews) - ObjectivesDestroyedBy(ViewHelper.redHeroViews);
        PlayVoice((ViewHelper.localTeam == Team.Red ? -lead : lead) > 0 ? RespawnAdvantageVoicedId : RespawnVoicedId);
    }

    private static int ObjectivesDestroyedBy(List<HeroView> team)
    {
        var count = 0;
        foreach (var view in team)
        {
            var hero = Find(view.EntityRef);
            count += hero == null ? 0 : hero->CharacterStatus.Stats.ObjectivesDestroyed;
        }
        return count;
    }

    private void OnEnemyKillstreak(EventKillstreakSpawnedEvent called)
    {
        if (!IsLocalAndAlive)
            return;
        var owner = Find(called.owner);
        var killstreak = LockstepGame.Frame!.GetKillstreak(called.killstreak);
        if (owner != null && killstreak != null && owner->CharacterStatus.Team != ViewHelper.localTeam
            && Looks.Of<KillstreakDataAsset>(killstreak->killstreakBehaviour) is { warnsEnemies: true })
            PlayVoice(KillstreakVoiceId);
    }

    private void OnAlliedNexusUnderAttack(EventOnNexusAttacked attacked)
    {
        if (IsLocalAndAlive && attacked.Team == ViewHelper.localTeam)
            PlayVoice(NexusAttackedVoiceId);
    }

    private void OnShieldGenDestroyed(EventOnShieldGenDestroyed destroyed) => OnObjectiveDestroyed(destroyed.Team);

    private void OnGateDestroyed(EventOnGateDestroyed destroyed) => OnObjectiveDestroyed(destroyed.Team);

    private void OnObjectiveDestroyed(Team owner)
    {
        if (IsLocalAndAlive && owner != ViewHelper.localTeam)
            PlayVoice(ObjectiveCompleteVoiceId);
    }

    private void OnCampBoostGranted(EventOnCampBoostGranted granted)
    {
        if (!IsLocalAndAlive || granted.boostData.boostType != CampBoostType.TameCampBoost)
            return;
        var tamer = Find(granted.target);
        if (tamer != null && tamer->CharacterStatus.Team == ViewHelper.localTeam)
            PlayVoice(ObjectiveCompleteVoiceId);
    }

    private void OnGameWin(EventOnGameEnded ended)
    {
        if (!IsLocalPlayer)
            return;
        if (AudioService.GetAudioSource(AudioChannel.Music1) is { } music)
        {
            music.Clip = reportMusic;
            music.PlayDelayed(reportMusicDelay);
        }
        var hasWon = ended.WinningTeam == ViewHelper.localTeam;
        if (hasWon && IsLocalAndAlive)
            PlayVoice(PlayerWinVoiceId);
        // Dead players hear it too: a nexus mostly falls while its defenders wait to come back.
        PlayMusicGame(musicSource, hasWon ? winMusic : defeatMusic);
    }
}
