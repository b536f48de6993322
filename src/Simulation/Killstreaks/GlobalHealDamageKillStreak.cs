namespace Thornmaw.Simulation;

/// <summary>Heals or hurts all characters of the chosen allegiances, wherever they are, but no structures.</summary>
public sealed unsafe class GlobalHealDamageKillStreak : KillstreakData
{
    public AllegencesMaskEnum targetMask;

    public override void ProcessInput(Frame frame, Killstreak* killstreak, Input* input)
    {
        if (!IsCalled(frame, killstreak, input))
            return;
        Begin(killstreak, lasts: duration, firstTick: 1, ammo: 0);
        AnnounceCall(frame, killstreak, new() { target = killstreak->killstreakState.target });
        DeployHeal(frame, killstreak);
    }

    public override void OnUpdate(Frame frame, Killstreak* killstreak)
    {
        if (frame.GetCharacter(killstreak->owner) != null && RunsOrCools(frame, killstreak))
            CountDown(frame, killstreak);
    }

    private void DeployHeal(Frame frame, Killstreak* killstreak)
    {
        if (m_projectileLink.Instance is not { } data)
            return;
        var team = TeamOf(frame, killstreak);
        var amount = data.GetStatsForLevel(0).Damage;
        var characters = frame.GetAllCharacters();
        while (characters.Next())
        {
            var character = characters.Current;
            if (!character->CharacterStatus.IsDead && character->CharacterData is not ObjectiveData && IsMeant(team, character->CharacterStatus.Team))
                character->CharacterData.CharacterDamaged(frame, character, killstreak->owner, amount, data, ignoreArmor: false);
        }
    }

    private bool IsMeant(Team own, Team other)
    {
        var allegiance = other == Team.None ? AllegencesMaskEnum.Neutral : AllegencesMaskEnum.None;
        if (other == own)
            allegiance |= AllegencesMaskEnum.Allied;
        else if (own != Team.None && other != Team.None)
            allegiance |= AllegencesMaskEnum.Enemy;
        return (targetMask & allegiance) == allegiance;
    }
}
