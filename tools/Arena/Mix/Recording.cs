using Thornmaw.Client;
using Thornmaw.Client.DevScenes;
using Thornmaw.Driver;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>Plays matches without a window, as fast as it can, and records what a player would hear.</summary>
internal sealed unsafe class Recording : DrivenGame
{
    private const float FrameSeconds = 1 / 30f;
    private const int Music = 0, Effects = 1, Voices = 2;

    private static readonly string[] Parts = ["music", "effects", "voices"];

    private readonly string _folder;
    private readonly SoundTally _tally = new();
    private readonly float[] _mix = new float[(int)(AudioClip.SampleRate * FrameSeconds) * 2];
    private readonly float[][] _parts = [.. Parts.Select(static _ => new float[(int)(AudioClip.SampleRate * FrameSeconds) * 2])];

    public Recording(string folder)
    {
        _folder = folder;
        SoundStage.HasLoudspeaker = true;
        MatchContent.Load();
    }

    /// <summary>Plays a whole match beside an ally, and records music, effects, voices and the mix in separate files.</summary>
    public void Match(int seed)
    {
        Open(BotMatch.Create(seed, null, BotMatch.Heroes.First()));
        _tally.Restart();
        var (loudness, whole) = (Parts.Select(static _ => new Loudness()).ToArray(), new Loudness());
        var files = Parts.Append("mix").Select(NewFile).ToArray();
        var (frames, limited) = (0, 0);
        Devices.PressKey(Key.Space);
        for (var rest = 5 / FrameSeconds; rest > 0 && frames < 30 * 60 / FrameSeconds; frames++)
        {
            if (CharacterView.GetLockstepGameState() == GameState.Ended)
                rest--;
            else
                Tour.WalkTowards(Tour.PlaceOfAnAlly());
            Hear();
            limited += SoundStage.IsLimiting ? 1 : 0;
            whole.Add(_mix);
            files[^1].Add(_mix);
            for (var part = 0; part < Parts.Length; part++)
            {
                loudness[part].Add(_parts[part]);
                files[part].Add(_parts[part]);
            }
        }
        Devices.ReleaseAll();
        foreach (var file in files)
            file.Dispose();
        for (var part = 0; part < Parts.Length; part++)
            Print(Parts[part], loudness[part]);
        Print("mix", whole);
        Console.WriteLine($"{"limiter",-20} {100.0 * limited / frames,6:0.0} % of {frames * FrameSeconds / 60:0.0} minutes");
        _tally.Print();
    }

    /// <summary>Records the most important events of a match: an attack on the player's own nexus, and its fall.</summary>
    public void Nexus(HeroData hero)
    {
        OpenAlone(hero);
        var frame = LockstepGame.Frame!;
        var nexus = frame.GetCharacter(frame.Global->ObjectiveController.BlueNexus.Ref);
        Stage(() => frame.Events.OnNexusAttacked(nexus->Transform2D.Position, nexus->CharacterStatus.Team));
        Measure("nexus-attacked", 3);
        Stage(() => nexus->CharacterData.CharacterDeath(frame, nexus, EntityRef.None, null));
        Measure("nexus-falls", 3);

        void Stage(Action happen)
        {
            frame = LockstepGame.Frame!;
            frame.ReleaseEvents();
            happen();
            for (var raised = frame.EventsHead; raised != null; raised = raised.Next)
                raised.Raise();
            frame.ReleaseEvents();
        }
    }

    /// <summary>A hero's basic attack, again and again, on somebody in front of it.</summary>
    public void Attack(HeroData hero)
    {
        OpenAlone(hero);
        var victim = LockstepGame.Frame!.GetCharacter(ViewHelper.redHeroViews[0].EntityRef);
        victim->Transform2D.Position = ViewHelper.GetLocalLockstepCharacter()->Transform2D.Position + new FPVector2(2, 0);
        Devices.PressKey(Key.Space);
        Measure(hero.BasicAbility.Instance!.Name, 6);
        Devices.ReleaseAll();
    }

    public override void Dispose()
    {
        SoundStage.HasLoudspeaker = false;
        base.Dispose();
    }

    private static void Print(string name, Loudness loudness) => Console.WriteLine($"{name,-20} {loudness}");

    private WaveFile NewFile(string name) => new(Path.Combine(_folder, $"{name}.wav"));

    private void Measure(string name, float seconds)
    {
        var loudness = new Loudness();
        using var file = NewFile(name);
        for (var time = 0f; time < seconds; time += FrameSeconds)
        {
            Hear();
            loudness.Add(_parts[Effects]);
            file.Add(_parts[Effects]);
        }
        Print(name, loudness);
    }

    /// <summary>Opens a match against a player with the same hero, who does nothing.</summary>
    private void OpenAlone(HeroData hero)
    {
        var config = BotMatch.Create(1, null, hero);
        config.isAIEnabled = false;
        BotMatch.SeatPlayer(config, hero, null, seat: 1);
        Open(config);
        // Lets the sound of the match's start die away.
        for (var time = 0f; time < 4; time += FrameSeconds)
            Hear();
    }

    private void Open(RuntimeConfig config)
    {
        Scenes.Load("Menu");
        Frames(4);
        DirectMatch.Open(config, showsLand: false);
        for (var time = 0f; CharacterView.GetLockstepGameState() != GameState.Running; time += FrameSeconds)
        {
            if (time > 60)
                throw new TimeoutException("The match doesn't begin.");
            Hear();
        }
    }

    private void Hear()
    {
        Step(1, FrameSeconds);
        foreach (var part in _parts)
            Array.Clear(part);
        SoundStage.Render(_mix, (source, clip, samples) =>
        {
            var part = _parts[PartOf(source)];
            for (var i = 0; i < part.Length; i++)
                part[i] += samples[i];
            _tally.Add(source, clip, samples);
        });
        _tally.EndBlock();
    }

    private static int PartOf(AudioSource source) => source.Route?.Mixer == Mixers.Of(MixerKind.Music) ? Music
        : source == ViewHelper.localPlayerView.OrNothing()?.GetComponent<VoiceOverController>()?.VoiceSource ? Voices : Effects;
}
