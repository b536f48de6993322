using System.Formats.Nrbf;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>All that is needed to play a match again: how it started, the values of its assets, and each seat's input in each tick.</summary>
/// <param name="OwnSeat">The seat of the player who saved the replay; −1 for a spectator.</param>
public sealed record ReplayData(
    RuntimeConfig Config, IReadOnlyList<SerializedAssetObject> Assets, IReadOnlyList<IReadOnlyList<byte[]?>> Inputs, int OwnSeat)
{
    internal byte[] Encode() => NrbfWriter.Write(new NrbfObject(
        nameof(ReplayData),
        ("map", NrbfWriter.Write(Config.Map.Guid ?? "")),
        ("config", NrbfWriter.Write(SerilizableRuntimeConfig.Write(Config))),
        ("db", NrbfWriter.Write(Assets.Select(static asset => asset.Write()).ToArray())),
        ("inputs", NrbfWriter.Write(Inputs)),
        ("ownSeat", OwnSeat)));

    internal static ReplayData Decode(byte[] bytes)
    {
        var record = NrbfReading.Decode(bytes).AsClass(nameof(ReplayData));
        var config = SerilizableRuntimeConfig.Read(Nested("config"));
        config.Map = new() { Guid = Nested("map").AsText() };
        return new(config, [.. Nested("db").AsList().Select(SerializedAssetObject.Read)], ReadInputs(Nested("inputs")), record.GetInt32("ownSeat"));

        SerializationRecord Nested(string member) => NrbfReading.Decode(record.GetBytes(member));
    }

    internal static byte[]?[][] ReadInputs(SerializationRecord seats) =>
        [.. seats.AsList(Globals.inputSize).Select(static seat => seat.AsList().Select(static input => input?.AsBytes()).ToArray())];
}

/// <summary>The values of one data asset.</summary>
public sealed record SerializedAssetObject(string Guid, string Json)
{
    internal NrbfObject Write() => new(nameof(SerializedAssetObject), ("guid", Guid), ("json", Json));

    internal static SerializedAssetObject Read(SerializationRecord? record)
    {
        var asset = record.AsClass(nameof(SerializedAssetObject));
        return new(asset.GetString("guid") ?? "", asset.GetString("json") ?? "");
    }
}
