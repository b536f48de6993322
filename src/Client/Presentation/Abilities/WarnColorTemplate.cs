using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>The colours that tell whom a danger threatens.</summary>
public sealed class WarnColorTemplate : DataAsset
{
    /// <summary>The own team's ability that hurts enemies.</summary>
    public Color TeamNegativeWarn = Color.White;

    /// <summary>The own team's ability that helps friends.</summary>
    public Color TeamPositiveWarn = Color.White;

    public Color EnemyNegativeWarn = Color.White;

    /// <summary>Whoever watches without a team sees the blue side as the own one.</summary>
    public Color Of(Team owner, bool helps) =>
        owner != ViewHelper.FriendlyTeam ? EnemyNegativeWarn
        : helps ? TeamPositiveWarn
        : TeamNegativeWarn;
}
