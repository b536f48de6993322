using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>Plays the engine's mix. Without a sound device the game goes on in silence.</summary>
internal sealed unsafe class Loudspeaker : IDisposable
{
    private readonly AudioStream _stream;

    public Loudspeaker()
    {
        if (MayHaveDevice())
            Raylib.InitAudioDevice();
        if (!Raylib.IsAudioDeviceReady())
        {
            Log.Warning("No sound device answers: playing in silence.");
            return;
        }
        Raylib.SetAudioStreamBufferSizeDefault(1024);
        _stream = Raylib.LoadAudioStream(AudioClip.SampleRate, 32, 2);
        Raylib.SetAudioStreamCallback(_stream, &Fill);
        SoundStage.HasLoudspeaker = true;
        Raylib.PlayAudioStream(_stream);
    }

    public void Dispose()
    {
        if (!SoundStage.HasLoudspeaker)
            return;
        SoundStage.HasLoudspeaker = false;
        Raylib.UnloadAudioStream(_stream);
        Raylib.CloseAudioDevice();
    }

    // Where there is neither a sound card nor a sound server, asking would fill the console with complaints.
    private static bool MayHaveDevice() =>
        !OperatingSystem.IsLinux()
        || Directory.Exists("/dev/snd")
        || Environment.GetEnvironmentVariable("PULSE_SERVER") is not null
        || File.Exists(Path.Combine(Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR") ?? "", "pulse", "native"));

    // Called by the sound device's own thread.
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fill(void* block, uint moments) => SoundStage.Render(new Span<float>(block, (int)moments * 2));
}
