using Thornmaw.Client.Tests.Hud;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests.Presentation;

public sealed unsafe class VoiceTests : PlayedMatch
{
    private static VoiceOverController Voice => ViewHelper.localPlayerView!.GetComponent<VoiceOverController>()!;
    private static string? Line => Voice.VoiceSource!.IsPlaying ? Path.GetFileName(Voice.VoiceSource.Clip!.Name) : null;

    [Fact]
    public void TheOwnHeroSpeaksThroughAMatchAndTheMoreImportantLineWins()
    {
        Clock.Real = Server.Clock;
        Introduce("pyro-frost", showsLand: false);
        Assert.Equal(("OnGameIntro", true), (Line, Voice.musicSource!.IsPlaying));
        Begin();
        Assert.Equal(("OnGameStart", false), (Line, Voice.musicSource.IsPlaying));
        Assert.Single(Objects.FindAll<VoiceOverController>(), static voice => voice.VoiceSource!.IsPlaying);

        var own = ViewHelper.localTeam;
        var enemy = Face(40, 0);
        StagedEvents.Raise(events => events.OnGateDestroyed(default, own));
        StagedEvents.Raise(events => events.OnNexusAttacked(default, enemy->CharacterStatus.Team));
        Assert.Equal("OnGameStart", Line);
        KillTheEnemy();
        Assert.Equal("OnKillEnemyPlayer", Line);
        AttackTheNexus();
        Assert.Equal("OnAlliedNexusUnderAttack", Line);
        KillTheEnemy();
        Assert.Equal("OnAlliedNexusUnderAttack", Line);

        Server.Clock.Advance(TimeSpan.FromSeconds(5));
        Voice.VoiceSource!.Stop();
        AttackTheNexus();
        Assert.Null(Line);
        Server.Clock.Advance(TimeSpan.FromSeconds(7.1));
        AttackTheNexus();
        Assert.Equal("OnAlliedNexusUnderAttack", Line);

        Kill(Hero, enemy);
        Assert.Equal("OnPlayerDeath", Line);
        (Hero->CharacterStatus.RespawnTimer, Hero->CharacterStatus.Stats.ObjectivesDestroyed) = (1, 1);
        Until(() => !Hero->CharacterStatus.IsDead);
        Assert.Equal("OnRespawnAdvantage", Line);

        Kill(Foe("nexus"), Hero);
        Until(() => Line == "OnGameWin", 1);
        Assert.Equal((Voice.winMusic, Voice.reportMusic), (Voice.musicSource.Clip, AudioService.GetAudioSource(AudioChannel.Music1)!.Clip));

        void KillTheEnemy() => StagedEvents.Raise(events => events.OnCharacterDeath(enemy->EntityRef, Hero->EntityRef, default));
        void AttackTheNexus() => StagedEvents.Raise(events => events.OnNexusAttacked(default, own));
    }

    [Fact]
    public void EverySkinHasEveryLine()
    {
        var controller = new SceneObject("Hero", null, active: false).AddComponent<VoiceOverController>();
        var lines = typeof(VoiceOverController).GetFields().Select(field => field.GetValue(controller)).OfType<VoiceOverConfig>().ToArray();
        Assert.NotEmpty(lines);
        foreach (var skin in Looks.Wrappers<SkinDataAsset>())
            Assert.All(lines, line => Assert.True(skin.TryGetVoice(line.voiceId, out _), $"{skin.Name} lacks {line.voiceId}."));
    }

    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(10, 0.3f, 0.995f)]
    public void TheSlidersRuleAllThatAMatchSoundsLike(float sliders, float lowestPeak, float highestPeak)
    {
        const float frameSeconds = 0.1f;
        const int frames = 600;
        foreach (var name in (string[])["MusicVolume", "InterfaceVolume", "EffectsVolume"])
            Preferences.SetFloat(name, sliders);
        Introduce("pyro", showsLand: false);
        // The hero clings to an enemy, and so carries the listener into the fights.
        var (block, peak) = (new float[(int)(frameSeconds * AudioClip.SampleRate) * 2], 0f);
        SoundStage.HasLoudspeaker = true;
        try
        {
            for (var frame = 0; frame < frames; frame++)
            {
                if (frame == frames - 60 && CharacterView.GetLockstepGameState() == GameState.Running)
                    Kill(Foe("nexus"), Hero);
                Hero->Transform2D.Position = LockstepGame.Frame!.GetCharacter(ViewHelper.redHeroViews[0].EntityRef)->Transform2D.Position;
                Step(1, frameSeconds);
                SoundStage.Render(block);
                foreach (var sample in block)
                    peak = float.Max(peak, float.Abs(sample));
            }
        }
        finally
        {
            SoundStage.HasLoudspeaker = false;
        }
        Assert.InRange(peak, lowestPeak, highestPeak);
    }
}
