using Thornmaw.Simulation;

namespace Thornmaw.Services;

/// <summary>
/// Draws whom bots play, by the rule that clients follow: no skin twice, and none that a player has chosen. What a client says of its
/// bots is corrected by it, or one would give itself the strongest heroes and its opponents the weakest.
/// </summary>
internal sealed class BotCast(ServerContent content, Func<int> draw)
{
    private readonly string[] _skins =
        [.. content.MatchAssets.All.OfType<HeroData>().Select(skin => skin.Guid!).Where(skin => content.HeroOf(skin) is not null)];

    /// <summary>The skin of one of a team's bots. Once drawn it stays: somebody would ask again until it suits.</summary>
    /// <param name="drawn">The team's skins so far.</param>
    /// <param name="taken">Those of others.</param>
    public string SkinOf(int bot, List<string> drawn, IEnumerable<string?> taken)
    {
        while (drawn.Count <= bot)
        {
            string[] free = [.. _skins.Where(skin => !drawn.Contains(skin) && !taken.Contains(skin))];
            var candidates = free.Length > 0 ? free : _skins;
            drawn.Add(candidates[draw() % candidates.Length]);
        }
        return drawn[bot];
    }

    /// <summary>A list of bots as clients write it, with the right skins and with names that fit on a screen.</summary>
    /// <param name="drawnFor">The skins of the bot's team so far.</param>
    public DataNode Correct(DataNode bots, Func<DataNode, List<string>> drawnFor, IEnumerable<string?> taken)
    {
        var counts = new Dictionary<List<string>, int>();
        return DataNode.FromValue(bots.Children.Values.Select(bot =>
        {
            var drawn = drawnFor(bot);
            var index = counts[drawn] = counts.GetValueOrDefault(drawn, -1) + 1;
            var name = NameRules.Shortened(bot.Find(["Username"])?.Value as string);
            var corrected = DataNode.With(bot, ["Skin"], DataNode.FromValue(SkinOf(index, drawn, taken)));
            return DataNode.With(corrected, ["Username"], DataNode.FromValue(name))!.ToValue();
        }).ToList())!;
    }
}
