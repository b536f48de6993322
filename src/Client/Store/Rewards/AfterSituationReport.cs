using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>What a match has paid, and whether the video has doubled it.</summary>
public record struct AfterSituationReportData(List<ChestRewardItemData>? chestRewards, bool MultiplyBy = false);

/// <summary>Carries the rewards of the last match from its report to the menu, which plays them once.</summary>
public sealed class AfterSituationReport : DataAsset
{
    private AfterSituationReportData afterSituation;

    public bool HaveData { get; private set; }

    public void SetNewData(AfterSituationReportData data) => (afterSituation, HaveData) = (data with { MultiplyBy = false }, true);

    public void Multiply(bool doubled) => afterSituation.MultiplyBy = doubled;

    /// <summary>Returns the data, which count as shown from now on.</summary>
    public AfterSituationReportData GetAfterSituationData()
    {
        HaveData = false;
        return afterSituation;
    }
}
