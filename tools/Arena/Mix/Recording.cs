using Thornmaw.Client;
using Thornmaw.Client.DevScenes;
using Thornmaw.Driver;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>Plays matches without a window, as fast as it can, and hears what a player would.</summary>
internal sealed unsafe class Recording : DrivenGame
{
    private const float FrameSeconds = 1 / 30f;
    private const int SecondsToQuiet = 4;

    private static readonly string[] Parts = ["music", "effects", "voices"];

    private readonly float[] _mix = new float[(int)(AudioClip.SampleRate * FrameSeconds) * 2];
    private readonly float[][] _parts = [.. Parts.Select(static _ => new float[(int)(AudioClip.SampleRate * FrameSeconds) * 2])];

    public Recording()
    {
        SoundStage.HasLoudspeaker = true;
        MatchContent.Load();
    }

    /// <summary>Goes through a whole match at the side of an ally, and writes it down in parts.</summary>
    public void Match(string folder, int seed)
    {
        Open(BotMatch.Create(seed, null, BotMatch.Heroes.First()));
        var (loudness, whole) = (Parts.Select(static _ => new Loudness()).ToArray(), new Loudness());
        var files = Parts.Append("mix").Select(name => new WaveFile(Path.Combine(folder, $"{name}.wav"))).ToArray();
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
            Console.WriteLine($"{Parts[part],-14} {loudness[part].Whole,6:0.0} LUFS   loudest moment {loudness[part].Peak,6:0.0}");
        Console.WriteLine($"{"mix",-14} {whole.Whole,6:0.0} LUFS   loudest moment {whole.Peak,6:0.0}");
        Console.WriteLine($"{"limiter",-14} {100.0 * limited / frames,6:0.0} % of {frames * FrameSeconds / 60:0.0} minutes");
    }

    /// <summary>What a match is about: an attack on the own nexus, and its fall.</summary>
    public void Nexus(HeroData hero)
    {
        OpenAlone(hero);
        var frame = LockstepGame.Frame!;
        var nexus = frame.GetCharacter(frame.Global->ObjectiveController.BlueNexus.Ref);
        Measure("nexus attacked", () => frame.Events.OnNexusAttacked(nexus->Transform2D.Position, nexus->CharacterStatus.Team));
        Measure("nexus falls", () => nexus->CharacterData.CharacterDeath(frame, nexus, EntityRef.None, null));

        void Measure(string name, Action happen)
        {
            frame = LockstepGame.Frame!;
            frame.ReleaseEvents();
            happen();
            for (var raised = frame.EventsHead; raised != null; raised = raised.Next)
                raised.Raise();
            frame.ReleaseEvents();
            var loudness = new Loudness();
            for (var time = 0f; time < 3; time += FrameSeconds)
            {
                Hear();
                loudness.Add(_parts[1]);
            }
            Console.WriteLine($"{name,-14} {loudness.Whole,6:0.0} LUFS   loudest moment {loudness.Peak,6:0.0}");
        }
    }

    public override void Dispose()
    {
        SoundStage.HasLoudspeaker = false;
        base.Dispose();
    }

    private void OpenAlone(HeroData hero)
    {
        var config = BotMatch.Create(1, null, hero);
        config.isAIEnabled = false;
        Open(config);
        // The call to battle has to die away.
        for (var time = 0f; time < SecondsToQuiet; time += FrameSeconds)
            Hear();
    }

    private static void Open(RuntimeConfig config)
    {
        Scenes.Load("Menu");
        Frames(4);
        DirectMatch.Open(config, showsLand: false);
        Until(static () => CharacterView.GetLockstepGameState() == GameState.Running, 60);
    }

    private void Hear()
    {
        Step(1, FrameSeconds);
        SoundStage.Render(_mix, _parts, static source => source.Route?.Mixer == Mixers.Of(MixerKind.Music) ? 0
            : source == ViewHelper.localPlayerView.OrNothing()?.GetComponent<VoiceOverController>()?.VoiceSource ? 2 : 1);
    }
}
