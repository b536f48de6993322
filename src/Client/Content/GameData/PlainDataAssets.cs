using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>How a fatality is played on both sides; the second pair is for beasts.</summary>
public sealed class FatalityDataAsset : LockstepAsset<FatalityData>
{
    public Sequence? Attack;
    public Sequence? GotHit;
    public Sequence? Attack_Alt;
    public Sequence? GotHit_Alt;
}

/// <summary>Lets tiers and missions name a map.</summary>
public sealed class MapAsset : LockstepAsset<Map>;

/// <summary>Lets tiers and missions name what stands where on a map.</summary>
public sealed class MapObjectivePointsDataAsset : LockstepAsset<MapObjectivePointsData>
{
    /// <summary>The scene of hints for a newcomer's first matches; empty for none.</summary>
    public string pathHelperScene = "";
}
