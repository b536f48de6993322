using Thornmaw.Lockstep;
using Thornmaw.Simulation.Content;
using Xunit;

namespace Thornmaw.Simulation.Tests.Content;

public sealed class ContentLoaderTests
{
    private const string Hero = """
        {
          "kind": "HeroData", "mass": 2.5, "BasicAbility": "bite",
          "levelStats": [
            { "PrefabName": "rex", "MaxHealth": 100, "Speed": 0.1, "ShapeConfig": 0.75 }, // the youngest
            { "MaxHealth": 150 },
            { "Speed": 7 },
          ],
        }
        """;

    [Fact]
    public void LevelsAndSkinsNameOnlyWhatChanges()
    {
        var database = Load(("heroes/rex.json", Hero), ("heroes/rex-gold.json", """
            { "kind": "SkinData", "basedOn": "rex", "levelStats": [{ "PrefabName": "gold" }, {}, { "MaxHealth": 170 }] }
            """));
        Assert.Equal(
            [("rex", 100, "0.1"), ("rex", 150, "0.1"), ("rex", 150, "7")],
            database.Find<HeroData>("rex")!.levelStats!.Select(level => (level.PrefabName!, (int)level.MaxHealth, Short(level.Speed))));
        var skin = database.Find<SkinData>("rex-gold")!;
        Assert.Equal(
            [("gold", 100, "0.1"), ("gold", 150, "0.1"), ("gold", 170, "7")],
            skin.levelStats!.Select(level => (level.PrefabName!, (int)level.MaxHealth, Short(level.Speed))));
        Assert.Equal((FP.Parse("2.5"), "bite", FP.Parse("0.75")), (skin.Mass, skin.BasicAbility.Guid, skin.levelStats![2].ShapeConfig!.CircleRadius));

        static string Short(FP value) => value == FP.Parse("0.1") ? "0.1" : value.ToString();
    }

    [Fact]
    public void EqualFilesMakeEqualNumbersInWhateverOrder()
    {
        (string, string)[] files = [("b.json", Hero), ("c.json", Hero), ("a.json", """{ "kind": "TieringData" }""")];
        var numbers = Load(files).All.Select(asset => (asset.Id, asset.Guid)).ToList();
        Assert.Equal(numbers, Load([.. files.Reverse()]).All.Select(asset => (asset.Id, asset.Guid)));
        Assert.Equal(4, numbers.Count);
    }

    [Theory]
    [InlineData("""{ "kind": "HeroData", "mas": 2 }""", "rex.json", "mas")]
    [InlineData("""{ "kind": "HeroData", "levelStats": [{ "Speed": 1 }, { "Speed": "fast" }] }""", "rex.json", "levelStats[1].Speed")]
    [InlineData("""{ "kind": "HeroData", "levelStats": [{ "ShapeConfig": [1] }] }""", "rex.json", "levelStats[0].ShapeConfig")]
    [InlineData("""{ "kind": "AOEAbilityData", "levelBasedStatsData": [{ "OnHitEffects": [{ "Type": "Sloth" }] }] }""", "rex.json", "OnHitEffects[0].Type")]
    [InlineData("""{ "kind": "Hero" }""", "rex.json", "'Hero' is no kind")]
    [InlineData("""{ "kind": "HeroData", "basedOn": "rex" }""", "rex.json", "based on itself")]
    [InlineData("""{ "kind": "HeroData", """, "rex.json", "")]
    public void MistakesNameFileAndField(string text, string file, string field)
    {
        var mistake = Assert.Throws<MatchContentException>(() => Load(("heroes/rex.json", text)));
        Assert.Contains(file, mistake.Message, StringComparison.Ordinal);
        Assert.Contains(field, mistake.Message, StringComparison.Ordinal);
    }

    [Theory]
    [InlineData("\"mas\": 2")]
    [InlineData("\"mass\": 2,,")]
    public void AMistakeIsToldOnceAndNotForEachSkin(string mistake)
    {
        var skins = new[] { "gold", "jade" }.Select(static name => ($"heroes/{name}.json", """{ "kind": "SkinData", "basedOn": "rex" }"""));
        var faults = Assert.Throws<MatchContentException>(() => Load([.. skins, ("heroes/rex.json", $$"""{ "kind": "HeroData", {{mistake}} }""")])).Faults;
        Assert.Equal("heroes/rex.json", Assert.Single(faults).File);
    }

    private static AssetDatabase Load(params (string Path, string Text)[] files) =>
        ContentLoader.Load(files.Select(file => new ContentFile(file.Path, file.Text)));
}
