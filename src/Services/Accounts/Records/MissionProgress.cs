using System.Text.Json.Serialization;

namespace Thornmaw.Services;

/// <summary>Where a mission stands for a player. Stored by name; numbers are read too.</summary>
[JsonConverter(typeof(JsonStringEnumConverter<MissionStatus>))]
public enum MissionStatus
{
    GrantRewards = 0,
    Unlocked = 1,
    Purchaseable = 2,
    Locked = 3,
    Completed = 4,
}

/// <summary>How far a player has come in a mission.</summary>
public sealed class MissionProgress
{
    public int EpisodesCompleted;
    public bool CollectedRewards;
    public MissionStatus Status = MissionStatus.Locked;

    public MissionProgress Clone() => (MissionProgress)MemberwiseClone();
}
