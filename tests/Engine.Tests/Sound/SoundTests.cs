using System.Numerics;
using Xunit;

namespace Thornmaw.Engine.Tests.Sound;

public sealed class SoundTests : IDisposable
{
    private readonly AudioSource _source;

    public SoundTests()
    {
        GameLoop.Reset();
        new SceneObject("ears").AddComponent<AudioListener>();
        _source = new SceneObject("source").AddComponent<AudioSource>();
        _source.Clip = Tone(0.5f);
    }

    public void Dispose()
    {
        SoundStage.HasLoudspeaker = false;
        GameLoop.Reset();
    }

    [Fact]
    public void ASoundEndsOnTimeWithoutALoudspeaker()
    {
        _source.PlayDelayed(0.2f);
        GameLoop.Step(0.15f);
        Assert.Equal(0, _source.Time);
        GameLoop.Step(0.3f);
        Assert.Equal(0.25f, _source.Time, 0.001f);
        Assert.True(_source.IsPlaying);
        GameLoop.Step(0.3f);
        Assert.False(_source.IsPlaying);
        Assert.Equal(0, SoundStage.VoiceCount);
    }

    [Fact]
    public void TheMixLastsAsLongAsTheSilence()
    {
        SoundStage.HasLoudspeaker = true;
        _source.Play();
        var block = new float[4410 * 2]; // a tenth of a second
        for (var i = 0; i < 5; i++)
        {
            GameLoop.Step(0.1f);
            Assert.True(_source.IsPlaying);
            SoundStage.Render(block);
            Assert.True(Loudness(block) > 0.1f);
        }
        SoundStage.Render(block);
        Assert.False(_source.IsPlaying);
        Assert.Equal(0, Loudness(block));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ASoundThatIsStoppedFadesHoweverLittleTheLoudspeakerAsksFor(bool endsWithItsObject)
    {
        SoundStage.HasLoudspeaker = true;
        _source.Volume = 0.6f;
        _source.Play();
        var block = new float[32 * 2];
        SoundStage.Render(block);
        var last = block[^1];
        Assert.Equal(0.6f, last, 0.01f);
        if (endsWithItsObject)
            _source.SceneObject.Destroy();
        else
            _source.Stop();
        for (var time = 0f; time < 0.1f; time += 32f / AudioClip.SampleRate)
        {
            SoundStage.Render(block);
            foreach (var sample in block)
            {
                Assert.InRange(sample, last - 0.01f, last);
                last = sample;
            }
        }
        Assert.Equal((0, 0), (last, SoundStage.VoiceCount));
    }

    [Theory]
    [InlineData(5, 1)]
    [InlineData(10, 1)]
    [InlineData(17.5f, 0.5f)]
    [InlineData(25, 0)]
    [InlineData(40, 0)]
    public void DistanceFadesInAStraightLine(float distance, float expected)
    {
        _source.SpatialBlend = 1;
        _source.Transform.Position = new Vector3(distance, 0, 0);
        _source.Spread = 360;
        _source.Play();
        var block = new float[2000];
        SoundStage.Render(block);
        Assert.Equal(expected, Loudness(block), 0.01f);
    }

    [Fact]
    public void ASnapshotDucksOneGroupUnderAnother()
    {
        var mixer = new AudioMixer("music", "calm", "event");
        var ducked = mixer.AddSnapshot("event", ("calm", 0.2f));
        ducked.TransitionTo(0.5f);
        GameLoop.Step(0.25f);
        Assert.Equal(0.6f, mixer.Group("calm").Level, 0.001f);
        GameLoop.Step(0.25f);
        Assert.Equal((0.2f, 1f), (mixer.Group("calm").Level, mixer.Group("event").Level));
    }

    [Fact]
    public void TheSameTextAlwaysSoundsTheSame()
    {
        const string text = "noise decay 0.1\nsaw pitch 200>80 voices 3 low 900\nfinish room 0.2";
        Assert.Equal(SoundFile.Read("a", text).Samples, SoundFile.Read("b", text).Samples);
    }

    [Fact]
    public void ANarrowSquareWaveSwingsAroundZero()
    {
        var samples = SoundFile.Read("pulse", "square pitch 200 width 0.2 hold 0.5").Samples.ToArray();
        Assert.InRange(samples.Average(static sample => sample / AudioClip.FullScale), -0.002f, 0.002f);
    }

    [Theory]
    [InlineData("saw pitch 200\nsaw pich 300", "bad, line 2: Nothing here is called 'pich'; there are at, attack,")]
    [InlineData("\n# remark\nsaw pitch high", "bad, line 3: 'pitch' needs a number, not 'high'.")]
    [InlineData("finish room 1", "bad, line 1: There is no layer in it.")]
    [InlineData("sine decay 400", "bad, line 1: It would last 2000 seconds")]
    public void AMistakeInASoundFileIsNamedWithItsPlace(string text, string message) =>
        Assert.StartsWith(message, Assert.Throws<SoundFileException>(() => SoundFile.Read("bad", text)).Message);

    [Fact]
    public void MistakesInMusicAreNamedWithTheirPlace()
    {
        const string song = "instrument bass\nsaw\npattern A 4\nbass C2 H2 . .\nplay A";
        Assert.StartsWith("bad, line 4: 'H2' is no note.", Assert.Throws<SoundFileException>(() => SongFile.Read("bad", song)).Message);
    }

    private static AudioClip Tone(float seconds)
    {
        var samples = new float[(int)(seconds * AudioClip.SampleRate) * 2];
        Array.Fill(samples, 1);
        return new AudioClip("tone", samples);
    }

    // The limiter compresses what is above 0.7. That is undone here, so that tests compare plain volumes.
    private static float Loudness(float[] block)
    {
        var peak = block.Max();
        return peak <= 0.7f ? peak : 0.7f + 0.3f * MathF.Atanh((peak - 0.7f) / 0.3f);
    }
}
