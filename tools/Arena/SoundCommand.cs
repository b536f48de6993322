using Thornmaw.Engine;

namespace Thornmaw.Arena;

/// <summary>Writes sound and music files as recordings that any player can open.</summary>
internal static class SoundCommand
{
    public const string Help = "FILE.sound|FILE.song ... [--to FOLDER]: what the files sound like, as WAV files";

    public static int Run(string[] args)
    {
        var at = Array.IndexOf(args, "--to");
        var folder = at >= 0 && at + 1 < args.Length ? args[at + 1] : ".";
        var files = at < 0 ? args : args[..at];
        if (files.Length == 0)
            throw new ArgumentException($"arena sound {Help}");
        Directory.CreateDirectory(folder);
        foreach (var file in files)
        {
            var name = Path.GetFileNameWithoutExtension(file);
            var text = File.ReadAllText(file);
            var clip = Path.GetExtension(file) == ".song" ? SongFile.Read(name, text) : SoundFile.Read(name, text);
            using (var recording = new WaveFile(Path.Combine(folder, name + ".wav")))
                recording.Add(clip.Samples);
            Console.WriteLine($"{name,-26} {clip.Length,6:0.00} s   {Loudness.Of(clip)}");
        }
        return 0;
    }
}
