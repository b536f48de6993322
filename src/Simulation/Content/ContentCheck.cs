using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.Content;

/// <summary>Finds what would go wrong in a match before anybody plays it.</summary>
public static class ContentCheck
{
    /// <summary>Loads all files as the current content, then checks every asset. Content without faults can be played.</summary>
    public static IReadOnlyList<ContentFault> Run(IReadOnlyCollection<ContentFile> files)
    {
        AssetDatabase database;
        try
        {
            database = ContentLoader.Load(files);
        }
        catch (MatchContentException broken)
        {
            return broken.Faults;
        }

        var report = new Report(files.ToDictionary(file => file.Name, file => file.Path));
        LinkCheck.Run(database, report);
        // The other checks follow links, and would fail on missing ones.
        if (report.Faults.Count > 0)
            return report.Faults;

        AssetDatabase.Use(database);
        var farthestView = database.All.OfType<HeroData>().SelectMany(hero => hero.levelStats ?? []).Select(stats => stats.ViewRange).DefaultIfEmpty().Max();
        foreach (var asset in database.All)
        {
            try
            {
                Check(asset, farthestView, report);
            }
            catch (Exception fault)
            {
                // Told like any other fault, so that it keeps no server from starting.
                report.Add(asset, "", $"it can't be checked; maybe null stands where a list belongs ({fault.Message})");
            }
        }

        return report.Faults;
    }

    private static void Check(AssetObject asset, FP farthestView, Report report)
    {
        switch (asset)
        {
            case AbilityData ability:
                AbilityCheck.Run(ability, report);
                break;
            case CharacterData character:
                CharacterCheck.Run(character, report);
                break;
            case CampData camp:
                CampCheck.Run(camp, report);
                break;
            case KillstreakData killstreak:
                KillstreakCheck.Run(killstreak, farthestView, report);
                break;
            case UtilityAIData brain:
                BrainCheck.Run(brain, report);
                break;
            case CampaignData mission:
                MissionCheck.Run(mission, report);
                break;
            case GameControllerData rules:
                RulesCheck.Run(rules, report);
                break;
            case MapObjectivePointsData layout:
                new LayoutCheck(layout, report).Run();
                break;
        }
    }

    /// <summary>Collects faults by the file that each asset came from.</summary>
    internal sealed class Report(Dictionary<string, string> paths)
    {
        public List<ContentFault> Faults { get; } = [];

        public void Add(AssetObject asset, string field, string reason) =>
            Faults.Add(new ContentFault(paths.GetValueOrDefault(asset.Name, asset.Name), field, reason));

        public void Require(bool holds, AssetObject asset, string field, string reason)
        {
            if (!holds)
                Add(asset, field, reason);
        }
    }
}
