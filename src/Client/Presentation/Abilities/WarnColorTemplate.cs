using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>The colours that tell whom a danger threatens.</summary>
public sealed class WarnColorTemplate : DataAsset
{
    /// <summary>For abilities of the player's team that hurt enemies.</summary>
    public Color TeamNegativeWarn = Color.White;

    /// <summary>For abilities of the player's team that help friends.</summary>
    public Color TeamPositiveWarn = Color.White;

    public Color EnemyNegativeWarn = Color.White;

    /// <summary>The colour for an ability of this team, as seen by <see cref="ViewHelper.FriendlyTeam"/>.</summary>
    public Color Of(Team owner, bool helps) =>
        owner != ViewHelper.FriendlyTeam ? EnemyNegativeWarn
        : helps ? TeamPositiveWarn
        : TeamNegativeWarn;
}
