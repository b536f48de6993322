using Xunit;
using ZindleTools.Utilities;

namespace Thornmaw.Zindle.Tests.Reflection;

public sealed class ReflectionTests
{
    [Fact]
    public void EventsCanCallSettersFirstAndThenMethods()
    {
        var members = typeof(Horn).GetCachedMethodsForType();
        Assert.Equal(["Speed {float}", "Play (string, int)"], members.Select(member => member.formattedMethodName));
        Assert.Same(members, typeof(Horn).GetCachedMethodsForType());

        var horn = new Horn();
        members[0].Invoke(horn, 2f);
        members[1].Invoke(horn, "a", 3);
        Assert.Equal((2f, "a3"), (horn.Speed, horn.Played));
    }

    [Fact]
    public void PropertiesAreReadAndWrittenByName()
    {
        var horn = new Horn();
        CachedInvoker<Horn>.GetCachedSetter("Hidden").CachedSet(horn, 4);
        Assert.Equal(4, CachedInvoker<Horn>.GetCachedGetter("Hidden").CachedGet(horn));
        Assert.Null(CachedInvoker<Horn>.GetCachedGetter("Missing").CachedGet(horn));
        CachedInvoker<Horn>.GetCachedSetter("Missing").CachedSet(horn, 4);
        Assert.Throws<InvalidCastException>(() => CachedInvoker<Horn>.GetCachedSetter("Hidden").CachedSet(horn, "4"));
        Assert.Equal(1f, typeof(Horn).GetProperty("Speed").GetValueFast((object)horn));
    }

    [Theory]
    [InlineData("parts.Array.data[1].name", "b")]
    [InlineData("parts.Array.data[2].name", null)]
    [InlineData("parts.Array.data[x].name", null)]
    [InlineData("parts.Array", null)]
    [InlineData("name", "horn")]
    [InlineData("name.Missing", null)]
    public void FieldsAreFoundByTheirPath(string path, object? expected) =>
        Assert.Equal(expected, new Horn { parts = [new() { name = "a" }, new() { name = "b" }] }.GetFieldFromPath(path));

    [Theory]
    [InlineData(typeof(Horn), typeof(Horn), true, false, 0)]
    [InlineData(typeof(Horn), typeof(Part), true, true, 1)]
    [InlineData(typeof(Horn), typeof(object), true, true, 2)]
    [InlineData(typeof(Part), typeof(Horn), false, false, -1)]
    [InlineData(typeof(Horn), typeof(ICloneable), true, false, -1)]
    public void Relations(Type type, Type other, bool isOther, bool derives, int depth) =>
        Assert.Equal((isOther, derives, depth), (type.Is(other), type.DerivesFrom(other), type.GetAbstractionDepth(other)));

    private class Part
    {
        public string name = "horn";
    }

    private sealed class Horn : Part, ICloneable
    {
        public Part[] parts = [];

        public string Played = "";

        public float Speed { get; set; } = 1;

        public int ReadOnly { get; private set; }

        [Obsolete("Too quiet.")]
        public int Old { get; set; }

        private int Hidden { get; set; }

        public void Play(string tune, int times) => Played = tune + times;

        public object Clone() => this;
    }
}
