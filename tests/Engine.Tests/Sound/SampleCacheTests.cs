using Xunit;

namespace Thornmaw.Engine.Tests.Sound;

public sealed class SampleCacheTests : IDisposable
{
    private readonly ContentFolder _content = new();
    private readonly string _cacheBefore = Content.CacheFolder;
    private int _synthesised;

    public SampleCacheTests() => Content.CacheFolder = Content.PathOf("cache");

    public void Dispose()
    {
        Content.CacheFolder = _cacheBefore;
        _content.Dispose();
    }

    /// <summary>Long sounds are tried too, because they aren't read into memory.</summary>
    [Theory]
    [InlineData("0.1")]
    [InlineData("25")]
    public void ASoundIsSynthesisedAgainOnlyWhenItsTextHasChangedOrItsCopyIsDamaged(string seconds)
    {
        var text = $"sine pitch 300 hold {seconds}";
        var beep = Load(text);
        Assert.Equal(beep, Load(text));
        Assert.Equal(1, _synthesised);

        var kept = Assert.Single(Directory.GetFiles(Content.CacheFolder, "*", SearchOption.AllDirectories));
        File.WriteAllBytes(kept, File.ReadAllBytes(kept)[..^100]);
        Assert.Equal(beep, Load(text));
        Assert.Equal(2, _synthesised);

        Assert.NotEqual(beep, Load("sine pitch 500 hold 0.1"));
        Assert.Equal(3, _synthesised);
        Assert.Single(Directory.GetFiles(Content.CacheFolder, "*", SearchOption.AllDirectories));
    }

    [Fact]
    public void ACopyThatCannotBeKeptLeavesNothingBehind()
    {
        Load("sine");
        var kept = Assert.Single(Directory.GetFiles(Content.CacheFolder, "*", SearchOption.AllDirectories));
        File.Delete(kept);
        Directory.CreateDirectory(kept);
        Assert.NotEmpty(Load("sine"));
        Assert.Empty(Directory.GetFiles(Content.CacheFolder, "*", SearchOption.AllDirectories));
    }

    private short[] Load(string text) => SampleCache.Get(Content.PathOf("beep.sound"), text, (name, source) =>
    {
        _synthesised++;
        return SoundFile.Read(name, source);
    }).Samples.ToArray();
}
