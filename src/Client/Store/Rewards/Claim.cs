namespace Thornmaw.Client;

/// <summary>How far the server has come with a claim.</summary>
public enum ClaimState
{
    Pending = 0,
    Ready = 1,
    Failed = 2,
}

/// <summary>
/// A reward that the server has been asked for. Its maker queues it before the answer comes and must end it, whatever the
/// outcome: the rewards screen waits for a pending claim, and so does every claim behind it.
/// </summary>
public class Claim<T>
{
    /// <summary>The chest that the reward comes out of.</summary>
    public ChestRarity Rarity;

    public ClaimState State { get; set; }

    /// <summary>The rewards; valid once the claim is ready.</summary>
    public T? Data { get; set; }

    public Exception? FailException { get; set; }

    public string FailMessage { get; set; } = "";

    /// <summary>The title above the reward.</summary>
    public string? Annotation { get; set; }

    /// <summary>Makes a pending claim ready.</summary>
    public void Fulfil(T data)
    {
        if (State == ClaimState.Pending)
            (Data, State) = (data, ClaimState.Ready);
    }

    /// <summary>Gives a pending claim up.</summary>
    public void Fail(string message = "")
    {
        if (State == ClaimState.Pending)
            (FailMessage, State) = (message, ClaimState.Failed);
    }
}

/// <summary>The claim of a chest whose contents the server draws.</summary>
public sealed class RewardChestClaim : Claim<IEnumerable<ChestRewardItemData>>;

/// <summary>The claim of a mission's chest, whose contents stand in the mission.</summary>
public sealed class MissionRewardClaim : Claim<MissionData>;
