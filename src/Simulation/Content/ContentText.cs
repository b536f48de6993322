using System.Text.Json.Nodes;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.Content;

/// <summary>
/// Two ways to avoid repetition in content files. "basedOn" starts from another file and names only what differs. In a
/// list of levels, an entry keeps what it doesn't name from the entry before it.
/// </summary>
internal static class ContentText
{
    public const string BasedOn = "basedOn";

    /// <summary>The values of a file on top of those of the file that it is based on.</summary>
    public static JsonObject Merge(JsonObject? basis, JsonObject changes)
    {
        var merged = basis == null ? [] : basis.DeepClone().AsObject();
        foreach (var (key, change) in changes)
        {
            var existing = merged[key];
            merged[key] = change switch
            {
                JsonObject changed => Merge(existing as JsonObject, changed),
                JsonArray levels when IsLevelList(key) => MergeLevels(existing as JsonArray, levels),
                _ => change?.DeepClone(),
            };
        }

        return merged;
    }

    private static bool IsLevelList(string key) => key.EndsWith("levelStats", StringComparison.OrdinalIgnoreCase)
        || key.EndsWith("LevelBasedStatsData", StringComparison.OrdinalIgnoreCase);

    /// <summary>A changed value holds from its level on, until a later entry changes it again.</summary>
    private static JsonArray MergeLevels(JsonArray? basis, JsonArray changes)
    {
        var levels = new JsonArray();
        if (changes.Count == 0)
            return levels;
        var sofar = new JsonObject();
        for (var i = 0; i < FPMath.Max(basis?.Count ?? 0, changes.Count); i++)
        {
            if (i < changes.Count)
            {
                if (changes[i] is not JsonObject change)
                    return changes.DeepClone().AsArray();
                sofar = Merge(sofar, change);
            }

            levels.Add(Merge(basis is { Count: > 0 } ? basis[FPMath.Min(i, basis.Count - 1)] as JsonObject : null, sofar));
        }

        return levels;
    }
}
