using Thornmaw.Engine;
using Thornmaw.Engine.Tests;
using Xunit;
using ZindleTools.Collections;

namespace Thornmaw.Zindle.Tests.Collections;

public sealed class SerializableCollectionTests : EngineTest
{
    [Theory]
    [InlineData(new[] { "a", "b", "a" }, new[] { 1, 2, 3 }, "a=3 b=2")]
    [InlineData(new[] { "a", "b", "c" }, new[] { 1 }, "a=1 b=0 c=0")]
    [InlineData(new[] { "a" }, new[] { 1, 2 }, "a=1")]
    [InlineData(new[] { "a", null, "c" }, new[] { 1, 2, 3 }, "a=1 c=3")]
    [InlineData(new[] { "a" }, null, "old=9")]
    public void StoredPairsBecomeADictionary(string?[] keys, int[]? values, string expected)
    {
        var prices = new Prices { ["old"] = 9 };
        prices.SetDictionary(keys!, values);
        Assert.Equal(expected, string.Join(" ", prices.Select(pair => $"{pair.Key}={pair.Value}")));
    }

    [Fact]
    public void AnEmptyDictionaryAnswersWithoutBeingFilled()
    {
        var prices = new Prices();
        Assert.Empty(prices);
        Assert.False(prices.TryGetValue("a", out _) || prices.TryGetValue(null!, out _) || prices.Remove("a"));
        Assert.Throws<KeyNotFoundException>(() => prices["a"]);
        Assert.False(prices.SetSerilizableObject(new object?[] { null, new[] { 1 } }));
        Assert.False(prices.SetSerilizableObject(new object?[] { new[] { 1 }, new[] { 1 } }));
    }

    [Fact]
    public void CopiesOfAComponentHaveTheirOwnCollections()
    {
        var shop = new SceneObject("shop").AddComponent<Shop>();
        shop.Prices["sword"] = 5;
        shop.Goods.Add("sword");

        var copy = shop.Instantiate();
        copy.Prices["sword"]++;
        copy.Goods.Add("bow");

        Assert.Equal((5, 6), (shop.Prices["sword"], copy.Prices["sword"]));
        Assert.Equal(["sword"], shop.Goods);
        Assert.Equal(["sword", "bow"], copy.Goods);
        Assert.True(new Prices().SetSerilizableObject(copy.Prices.GetSerilizableObject()));
    }

    public sealed class Prices : SerializableDictionary<string, int>;

    public sealed class Goods : ZindleList<string>;

    public sealed class Shop : Behaviour
    {
        public Prices Prices = new();
        public Goods Goods = new();
    }
}
