using Thornmaw.Engine;
using Thornmaw.Lockstep;

namespace Thornmaw.Client;

/// <summary>Wraps the match's asset of the same name in what players see and hear of it. Its file is "looks/NAME".</summary>
public abstract class LockstepAsset : DataAsset
{
    /// <summary>The name of the asset, which is its item id in the catalogues too.</summary>
    public string Guid => Name;

    /// <summary>The values that the next match is played with. Don't keep it: a catalogue replaces it with a changed copy.</summary>
    public AssetObject AssetObject => MatchContent.Newest(Guid);
}

/// <summary>A wrapper of an asset of that class.</summary>
public abstract class LockstepAsset<T> : LockstepAsset where T : AssetObject
{
    public T Settings => (T)AssetObject;
}
