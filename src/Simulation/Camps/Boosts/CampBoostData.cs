using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>One thing that a captured camp may grant, and how likely it is.</summary>
public struct CampBoostData
{
    /// <summary>The character that the boost brings: a pet, or the tamed boss.</summary>
    public CharacterDataLink boostReference;
    public CampBoostType boostType;

    /// <summary>Seconds; a health boost without duration works at once.</summary>
    public FP duration;
    public FP value;

    /// <summary>The boost's weight in the draw; below 0 it is granted on every capture, besides the drawn one.</summary>
    public FP randomWeighting;
    public bool affectEntireTeam;

    /// <summary>The client announces the boost to all players.</summary>
    public bool broadcastBoost;

    /// <summary>Gives the boost to one character or to all heroes of its team, and reports it once.</summary>
    public readonly unsafe void GrantBoost(Frame frame, Camp* camp, Character* target)
    {
        // A tamed boss that has died stays dead, so there is nothing to grant, and no event may report a taming.
        if (boostType == CampBoostType.TameCampBoost && CampTameBoost.HasBossFallen(frame))
            return;
        var boost = ICampBoost.Of(boostType);
        if (affectEntireTeam)
        {
            var characters = frame.GetAllCharacters();
            while (characters.Next())
            {
                var hero = characters.Current;
                if (hero->CharacterData is HeroData && hero->CharacterStatus.Team == target->CharacterStatus.Team)
                    boost.GrantBoost(frame, camp, hero, this);
            }
        }
        else
            boost.GrantBoost(frame, camp, target, this);
        frame.Events.OnCampBoostGranted(camp->EntityRef, target->EntityRef, this);
    }

    public override readonly int GetHashCode()
    {
        unchecked
        {
            var hash = (int)boostType;
            hash = hash * 31 + duration.GetHashCode();
            hash = hash * 31 + value.GetHashCode();
            hash = hash * 31 + randomWeighting.GetHashCode();
            hash = hash * 31 + (affectEntireTeam ? 1 : 0);
            hash = hash * 31 + (broadcastBoost ? 1 : 0);
            return hash - 1411748089;
        }
    }
}
