using System.Collections;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Asks for a rating only once the player knows the game.</summary>
public sealed class RateHelper : Behaviour
{
    private const float DelaySeconds = 7;
    private const int FewestMatches = 3;

    public RateGame? rateGame;

    public PlayerAccountData? playerAccountData { get; set; }

    /// <summary>Does nothing: the question comes only with <see cref="Show"/>.</summary>
    public void ShowRate() { }

    public IEnumerator Show()
    {
        yield return Wait.Seconds(DelaySeconds);
        if (playerAccountData?.MatchHistory is { Count: >= FewestMatches })
            rateGame?.Init(Clock.UtcNow);
    }
}
