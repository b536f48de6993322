using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Gives the data assets the values that a replay was played with, and afterwards their own again: live matches would desync otherwise.</summary>
internal static class ReplayAssets
{
    private static readonly List<SerializedAssetObject> Replaced = [];

    static ReplayAssets() => GameLoop.WasReset += Replaced.Clear;

    public static List<SerializedAssetObject> Capture() =>
        [.. Looks.Wrappers<IJsonOverwritable>().Select(static asset => new SerializedAssetObject(((LockstepAsset)asset).Guid, asset.ToJSON()))];

    public static void Apply(IEnumerable<SerializedAssetObject> stored)
    {
        Restore();
        var own = Capture().ToDictionary(static asset => asset.Guid);
        var changed = stored.Where(asset => own.TryGetValue(asset.Guid, out var present) && present != asset).ToList();
        Replaced.AddRange(changed.Select(asset => own[asset.Guid]));
        Overwrite(changed);
    }

    public static void Restore()
    {
        Overwrite(Replaced);
        Replaced.Clear();
    }

    private static void Overwrite(List<SerializedAssetObject> assets)
    {
        if (assets.Count == 0)
            return;
        foreach (var (guid, json) in assets)
        {
            try
            {
                ((IJsonOverwritable)Looks.Wrapper(guid)!).JsonOverwrite(json);
            }
            catch (Exception fault) when (AssetSerializers.IsBadText(fault))
            {
                Log.Exception(fault);
                Log.Error($"Failed to deserialize asset:{guid}");
                Log.Error($"Json:{json}");
            }
        }
        foreach (var skin in Looks.Wrappers<SkinDataAsset>())
            skin.BakeStats();
    }
}
