using System.Numerics;
using System.Text.Json;
using Xunit;

namespace Thornmaw.Engine.Tests;

public sealed class JsonFieldsTests : EngineTest
{
    private readonly Stats _stats = new()
    {
        Name = "Rex",
        Speed = 0.1f,
        Mode = GradientMode.Fixed,
        Offset = new(1, 2),
        Levels = [new() { Health = 10, Armor = 1 }, new() { Health = 20, Armor = 2 }],
    };

    [Fact]
    public void OnlyNamedFieldsChange()
    {
        JsonFields.Overwrite(_stats, """{"Speed": 3, "Offset": {"y": 5}, "Levels": [{"Health": 11.9}], "Unknown": [1, {}]}""");
        Assert.Equal(("Rex", 3f, GradientMode.Fixed, new Vector2(1, 5)), (_stats.Name, _stats.Speed, _stats.Mode, _stats.Offset));
        Assert.Equal([(11, 1f)], _stats.Levels.Select(level => (level.Health, level.Armor)));
        JsonFields.Overwrite(_stats, "");
        JsonFields.Overwrite(_stats, "{}");
        Assert.Single(_stats.Levels);
    }

    [Fact]
    public void WhatIsWrittenRestoresEverything()
    {
        var text = JsonFields.Write(_stats);
        Assert.Equal(
            """{"Name":"Rex","Speed":0.1,"Mode":1,"Offset":{"x":1,"y":2},"Levels":[{"Health":10,"Armor":1},{"Health":20,"Armor":2}]}""",
            text);
        var other = new Stats();
        JsonFields.Overwrite(other, text);
        Assert.Equal(text, JsonFields.Write(other));
    }

    [Theory]
    [InlineData("""{"Speed": 3""")]
    [InlineData("""{"Speed": "fast"}""")]
    [InlineData("""{"Levels": 3}""")]
    [InlineData("""{"Mode": "Dotted"}""")]
    [InlineData("[]")]
    public void WhatDoesNotFitIsRefused(string json)
    {
        Assert.ThrowsAny<JsonException>(() => JsonFields.Overwrite(_stats, json));
        Assert.Equal((0.1f, 2), (_stats.Speed, _stats.Levels.Count));
    }

    [Storable]
    private sealed class Stats
    {
        public string? Name;
        public float Speed;
        public GradientMode Mode;
        public Vector2 Offset;
        public List<Level> Levels = [];
        public SceneObject? Body;
    }

    [Storable]
    private sealed class Level
    {
        public int Health;
        public float Armor;
    }
}
