using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>How players see and aim a killstreak. In this base class, a press calls it at once.</summary>
public class KillstreakDataAsset : CatalogAsset<KillstreakData>, IKillstreakInput
{
    /// <summary>The relay property of a player that names the chosen killstreak.</summary>
    public const string RelayCustomPropertyKey = PlayerKeys.Killstreak;

    /// <summary>Appears where the killstreak's view ends.</summary>
    public SceneObject? explodePrefab;

    /// <summary>The picture on the button in the match.</summary>
    public Sprite? buttonSprite;

    public Sprite? icon;

    /// <summary>The name of a killstreak that no catalogue offers.</summary>
    public string? ownName;

    /// <summary>Enemy heroes cry out when it is called: it rains down on a place that they can leave.</summary>
    public bool warnsEnemies;

    private KillstreakInput input;

    public string displayName => ownName ?? CatalogItem.DisplayName;
    public string description => CatalogItem.Description;
    public Sprite? killstreakPreview => Picture ?? icon;

    protected override IJsonSerializer<KillstreakData> Serializer => AssetSerializers.Killstreaks;

    public virtual void TargetingUI(int playerIndex, MiniMapCameraTap? mapTap)
    {
        input = new() { KillstreakButton = true };
        LocalInput.killstreakInput = this;
    }

    /// <summary>Returns each call only once, so that it is made in one tick.</summary>
    public virtual KillstreakInput GetInput(int player)
    {
        var call = input;
        input = default;
        return call;
    }
}

public sealed class AAKillStreakAsset : KillstreakDataAsset;

public sealed class CarePackageKillStreakAsset : KillstreakDataAsset;

public sealed class GlobalHealDamageKillStreakAsset : KillstreakDataAsset;

public sealed class LargeDroneKillStreakAsset : KillstreakDataAsset;
