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
        Raylib.InitAudioDevice();
        if (!Raylib.IsAudioDeviceReady())
        {
            Log.Information("No sound device answers: playing in silence.");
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
        if (!SoundStage.HasLoudspeaker) return;
        SoundStage.HasLoudspeaker = false;
        Raylib.UnloadAudioStream(_stream);
        Raylib.CloseAudioDevice();
    }

    // Called by the sound device's own thread.
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fill(void* block, uint moments) => SoundStage.Render(new Span<float>(block, (int)moments * 2));
}
