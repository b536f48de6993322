using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The colours by which players tell friend from foe.</summary>
public sealed class HealthBarTemplate : DataAsset
{
    public Color SelfPlayer = Rgb(255, 238, 43);
    public Color SelfMob = Rgb(255, 241, 135);
    public Color TeamPlayer = Rgb(16, 232, 66);
    public Color TeamMob = Rgb(126, 247, 154);
    public Color TeamCamp = Rgb(255, 153, 20);
    public Color TeamObjective = Rgb(47, 221, 8);
    public Color TeamBoss = Rgb(0, 255, 67);
    public Color EnemyPlayer = Rgb(255, 45, 45);
    public Color EnemyMob = Rgb(200, 45, 45);
    public Color EnemyCamp = Rgb(200, 52, 45);
    public Color EnemyObjective = Rgb(232, 19, 8);
    public Color EnemyBoss = Rgb(255, 108, 102);
    public Color NeutralCamp = Rgb(102, 153, 255);
    public Color NeutralObjective = Rgb(66, 129, 255);
    public Color NeutralBoss = Rgb(194, 114, 255);
    public Color RedTeamSpectate = Rgb(255, 76, 64);
    public Color BlueTeamSpectate = Rgb(64, 150, 255);
    public Color NoneTeamSpectate = Rgb(235, 225, 200);

    private static Color Rgb(int red, int green, int blue) => new(red / 255f, green / 255f, blue / 255f);
}
