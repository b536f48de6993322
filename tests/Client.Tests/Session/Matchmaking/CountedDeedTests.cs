using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.UI;
using Xunit;

namespace Thornmaw.Client.Tests.Matchmaking;

/// <summary>What the server has seen in a match shows at once, and stays.</summary>
public sealed class CountedDeedTests : MatchmakingGame
{
    [Fact]
    public void AnAbilityThatTheServerHasCountedPopsUpDuringTheMatch()
    {
        PlayWithAFriend();
        UseAnAbility();
        var widget = Objects.Find<ChallengeProgressWidgetView>()!;
        Until(() => widget.challengeProgressText.Value.StartsWith("1/", StringComparison.Ordinal), 6);
    }

    [Fact]
    public void WhatCountsWithinOneMatchStillCountsAfterACrash()
    {
        Server.Content.Challenges.ForEach(static challenge => challenge.SingleMatch = true);
        PlayWithAFriend();
        UseAnAbility();
        Until(static () => Done() == 1, 6);

        Restart();
        Until(static () => Find("Rejoin screen/Prompt") is not null);
        Seconds(1);
        Assert.Equal(1, Done());

        static int Done() => Account.PlayerChallengesProgress.Sum(static progress => progress.Amount);
    }

    private static void UseAnAbility()
    {
        Until(static () => CharacterView.GetLockstepGameState() == GameState.Running);
        foreach (var key in new[] { Key.U, Key.Digit2, Key.Q })
        {
            Tap(key);
            Seconds(0.3f);
        }
        // The report of the ability may reach the server before its tick does; any later report makes the server look again.
        BrakkaUIMediator.WritePlayerEvent.Invoke("afkUnwarn", []);
    }
}
