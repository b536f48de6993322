namespace Thornmaw.Simulation.Content;

/// <summary>Brains compile, and their lane points make lanes.</summary>
internal static class BrainCheck
{
    private const int EnemyBase = 4;
    private const int Lanes = 3;

    public static void Run(UtilityAIData brain, ContentCheck.Report report)
    {
        try
        {
            brain.CompileAI();
        }
        catch (InvalidDataException mistake)
        {
            report.Add(brain, "", mistake.Message);
        }

        var points = brain.PriorityPoints;
        if (points.Count == 0)
            return;
        report.Require(points.TrueForAll(point => point.RedTeamWeight == EnemyBase - point.BlueTeamWeight), brain,
            nameof(brain.PriorityPoints), $"the weights of both teams have to make {EnemyBase}");
        for (var weight = 0; weight <= EnemyBase; weight++)
        {
            var lanes = points.Where(point => point.BlueTeamWeight == weight).Select(point => point.VerticalPosition).Order();
            var wanted = weight is 0 or EnemyBase ? lanes.Take(1) : Enumerable.Range(0, Lanes);
            report.Require(lanes.Any() && lanes.SequenceEqual(wanted), brain, nameof(brain.PriorityPoints),
                weight is 0 or EnemyBase
                    ? $"there has to be one point of weight {weight}"
                    : $"there have to be three points of weight {weight}, one for each lane from 0 to 2");
        }
    }
}
