using Xunit;

namespace Thornmaw.Lockstep.Tests.Frames;

public sealed class FrameToolsTests
{
    [Fact]
    public void TheFastChecksumHasTheValueOfOneByteAtATime()
    {
        var bytes = new byte[4099];
        new Random(1).NextBytes(bytes);
        foreach (var length in new[] { 0, 1, 7, 8, 15, 16, 17, 31, 63, 64, 127, 128, 4096, 4099 })
            Assert.Equal(ByteWise(bytes.AsSpan(0, length)), Crc64.Compute(bytes.AsSpan(0, length)));
        // The check value that the literature gives for this polynomial, which inverts before and after.
        Assert.Equal(0x995DC9BBDF1939FAUL, ~ByteWise("123456789"u8, ulong.MaxValue));

        static ulong ByteWise(ReadOnlySpan<byte> bytes, ulong crc = 0)
        {
            foreach (var value in bytes)
            {
                crc ^= value;
                for (var bit = 0; bit < 8; bit++)
                    crc = (crc >> 1) ^ ((crc & 1) * 0xC96C5795D7870F42);
            }
            return crc;
        }
    }

    [Fact]
    public void RandomNumbersFillTheirRangeEvenlyAndNeverReachTheEnd()
    {
        var random = RngSession.FromSeed(0);
        var counts = new int[6];
        for (var i = 0; i < 60_000; i++)
        {
            counts[random.Next(-2, 4) + 2]++;
            Assert.InRange(random.Next(FP.Half, 1), FP.Half, FP.FromRaw(65535));
        }
        Assert.All(counts, count => Assert.InRange(count, 9_500, 10_500));

        // An empty range draws all the same: the numbers after it don't depend on how long a list was.
        var (a, b) = (RngSession.FromSeed(7), RngSession.FromSeed(7));
        Assert.Equal(3, a.Next(3, 3));
        b.Next(0, 100);
        Assert.Equal(b.Next(0, 1000), a.Next(0, 1000));
    }

    [Fact]
    public void AssetsAreNumberedAlikeInWhateverOrderTheyAreRead()
    {
        Sword sword = new() { Guid = "b" }, axe = new() { Guid = "a" };
        var database = new AssetDatabase([sword, axe]);
        Assert.Equal((2, 1), (sword.Id, axe.Id));
        Assert.Same(sword, database.Get<Sword>(2));
        Assert.Same(axe, database.Find<Sword>("a"));
        Assert.Null(database.Get<Sword>(0));
        Assert.Null(database.Get<Sword>(3));
        Assert.Null(database.Get<Shield>(1));
        Assert.Null(database.Find<Sword>("c"));
        Assert.Throws<ArgumentException>(() => new AssetDatabase([new Sword { Guid = "a" }, new Shield { Guid = "a" }]));
    }

    private sealed class Sword : AssetObject;

    private sealed class Shield : AssetObject;
}
