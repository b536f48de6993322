namespace Thornmaw.Services;

/// <summary>The ranks that a player has bought for all heroes.</summary>
public sealed class PlayerStats
{
    public int Speed;
    public int Health;
    public int Attack;
    public int Armor;

    public PlayerStats() { }

    public PlayerStats(int speed, int health, int attack, int armor) => (Speed, Health, Attack, Armor) = (speed, health, attack, armor);

    public int RankOf(UpgradeableStatType stat) => stat switch
    {
        UpgradeableStatType.healthTable => Health,
        UpgradeableStatType.speedTable => Speed,
        UpgradeableStatType.attackTable => Attack,
        _ => Armor,
    };

    public void Clear() => Speed = Health = Attack = Armor = 0;
}
