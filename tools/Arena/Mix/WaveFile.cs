using System.Text;
using Thornmaw.Engine;

namespace Thornmaw.Arena;

/// <summary>Writes a stereo recording that any player can open. Its length is entered at the end.</summary>
internal sealed class WaveFile : IDisposable
{
    private const int HeaderSize = 44;

    private readonly BinaryWriter _file;

    public WaveFile(string path)
    {
        _file = new(File.Create(path));
        WriteHeader();
    }

    public void Add(ReadOnlySpan<short> samples)
    {
        foreach (var sample in samples)
            _file.Write(sample);
    }

    public void Add(ReadOnlySpan<float> samples)
    {
        foreach (var sample in samples)
            _file.Write((short)Math.Clamp(sample * AudioClip.FullScale, short.MinValue, short.MaxValue));
    }

    public void Dispose()
    {
        WriteHeader();
        _file.Dispose();
    }

    private void WriteHeader()
    {
        var size = (int)Math.Max(_file.BaseStream.Length, HeaderSize);
        _file.Seek(0, SeekOrigin.Begin);
        Text("RIFF");
        _file.Write(size - 8);
        Text("WAVEfmt ");
        _file.Write(16);
        _file.Write(2 << 16 | 1); // PCM, two channels
        _file.Write(AudioClip.SampleRate);
        _file.Write(AudioClip.SampleRate * 4);
        _file.Write(16 << 16 | 4); // bytes per frame, bits per sample
        Text("data");
        _file.Write(size - HeaderSize);

        void Text(string text) => _file.Write(Encoding.ASCII.GetBytes(text));
    }
}
