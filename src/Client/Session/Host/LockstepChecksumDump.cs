using System.Text;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Reports a match whose machines no longer agree, with everything that this one knows of the tick.</summary>
public sealed class LockstepChecksumDump : LockstepCallbacks
{
    /// <summary>A random number that tells the reports of several clients apart; 0 while this component is disabled.</summary>
    public static uint clientID { get; private set; }

    /// <summary>How many differences this component has reported.</summary>
    public uint desyncNum { get; private set; }

    public override void OnChecksumError(ChecksumError error, IReadOnlyList<Frame> frames)
    {
        var status = $"Local checksums:\n{ChecksumSystemExtensions.Status}\n\n";
        SimulationLog.Error(Report(error, frames, status));
        desyncNum++;
        WriteToTelemetry(status, error.Tick);
    }

    public static string DumpFullFrame(Frame frame) =>
        $"Frame[number: {frame.Number} is predicted: {frame.IsPredicted}, is verified: {frame.IsVerified}, dump: {frame.DumpFrame()}]";

    public void WriteToTelemetry(string text, int tick) =>
        TelemetryService.Instance?.WritePlayerEvent("PlayerDesync", new Dictionary<string, object?>
        {
            ["RelayRoom"] = MatchServices.Relay?.CurrentRoom?.Name,
            ["frameNumber"] = tick,
            ["checksumDump"] = text,
        });

    /// <summary>Writes a report into the folder of the player's files.</summary>
    public void WriteToFile(ChecksumError error, string report)
    {
        var path = Path.Combine(Application.PersistentFolder, $"desync_id{clientID}_no{desyncNum}_frame{error.Tick}.txt");
        File.WriteAllText(path, report);
        SimulationLog.Info($"Wrote desync log to {path}");
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        clientID = (uint)Random.Shared.Next(1, int.MaxValue);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        clientID = 0;
    }

    private static string Report(ChecksumError error, IReadOnlyList<Frame> frames, string status)
    {
        var report = new StringBuilder($"Desync at tick {error.Tick}. Checksums:");
        for (var i = 0; i < error.Checksums.Count; i++)
            report.Append($"\nindex: {i}, player: {error.Checksums[i].Player}, checksum: {error.Checksums[i].Checksum}");
        report.Append("\n\n").Append(status);
        if (frames.LastOrDefault(frame => frame.Number == error.Tick) is { } concerned)
            return report.Append($"Frame {error.Tick}: {DumpFullFrame(concerned)}").ToString();
        for (var i = 0; i < frames.Count; i++)
            report.Append($"Frame {i}: {DumpFullFrame(frames[i])}\n");
        return report.ToString();
    }
}
