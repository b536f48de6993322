using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using Thornmaw.Engine;
using static SDL.SDL3;

namespace Thornmaw.Desktop;

/// <summary>Plays the engine's mix on the device that the player has chosen for the system, also when that changes.</summary>
internal sealed unsafe class Loudspeaker : IDisposable
{
    private const int Channels = 2;
    private const int SamplesAtOnce = 1024;

    /// <summary>Closing a device takes a fraction of a second.</summary>
    private static readonly TimeSpan LongestClose = TimeSpan.FromSeconds(2);

    private SDL_AudioStream* _stream;

    public Loudspeaker()
    {
        SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        Open();
        if (!SoundStage.HasLoudspeaker)
            Log.Warning("No sound device answers: playing in silence until there is one.");
    }

    /// <summary>Opens a device that is plugged in later. Then the system itself moves the sound between devices.</summary>
    public void Take(in SDL_Event happened)
    {
        if (happened.Type == SDL_EventType.SDL_EVENT_AUDIO_DEVICE_ADDED && !SoundStage.HasLoudspeaker)
            Open();
    }

    public void Dispose()
    {
        SoundStage.HasLoudspeaker = false;
        // SDL waits for the system's sound server, which never answers if it hangs. The game has stored everything by now.
        using var limit = new Timer(static _ => Environment.Exit(Environment.ExitCode), null, LongestClose, Timeout.InfiniteTimeSpan);
        SDL_DestroyAudioStream(_stream);
    }

    private void Open()
    {
        // Without a sound card, the system's library would fill the console with complaints.
        if (SDL_GetCurrentAudioDriver() == "alsa" && !Directory.Exists("/dev/snd"))
            return;
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = Channels, freq = AudioClip.SampleRate };
        _stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Fill, 0);
        SoundStage.HasLoudspeaker = _stream is not null;
        if (_stream is not null)
            SDL_ResumeAudioStreamDevice(_stream);
    }

    // Called by the sound device's own thread.
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fill(nint user, SDL_AudioStream* stream, int missingBytes, int wantedBytes)
    {
        var block = stackalloc float[SamplesAtOnce];
        for (var samples = missingBytes / sizeof(float); samples > 0; samples -= SamplesAtOnce)
        {
            var count = Math.Min(samples, SamplesAtOnce);
            SoundStage.Render(new(block, count));
            SDL_PutAudioStreamData(stream, (nint)block, count * sizeof(float));
        }
    }
}
