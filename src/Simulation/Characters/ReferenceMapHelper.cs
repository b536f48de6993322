using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Finds the hero of a seat, and the killstreak of a hero.</summary>
public static unsafe class ReferenceMapHelper
{
    public static bool TryGetPlayerCharacter(Frame frame, PlayerRef playerRef, out Character* character)
    {
        var characters = frame.GetAllCharacters();
        while (characters.Next() && characters.Current->Player != playerRef)
        {
        }
        character = characters.Current;
        return character != null;
    }

    public static bool TryGetPlayerKillstreak(Frame frame, EntityRef ownerRef, out Killstreak* killstreak)
    {
        var killstreaks = frame.GetAllKillstreaks();
        while (killstreaks.Next() && killstreaks.Current->owner != ownerRef)
        {
        }
        killstreak = killstreaks.Current;
        return killstreak != null;
    }

    public static bool TryGetPlayerKillstreak(Frame frame, Character* character, out Killstreak* killstreak)
    {
        ArgumentNullException.ThrowIfNull(character);
        return TryGetPlayerKillstreak(frame, character->EntityRef, out killstreak);
    }
}
