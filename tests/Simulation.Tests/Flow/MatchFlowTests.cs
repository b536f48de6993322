using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Simulation.Tests.Flow;

public sealed unsafe class MatchFlowTests
{
    // Exact in fixed point, so that every comparison with a whole second can be told from its neighbours.
    private readonly TestArena _arena = new() { TickLength = FP.One / 16 };

    [Fact]
    public void SetUpIntroPlayAndEndFollowEachOther()
    {
        _arena.AddPlayer(Team.Blue);
        _arena.Config.SkipIntro = false;
        _arena.Rules.SetupDelays.CharacterSystemDelay = 2;
        _arena.Rules.SetupDelays.GameIntroDuration = 3;
        var frame = _arena.Start();
        var game = &frame.Global->GameController;

        _arena.Tick(32);
        Assert.False(game->SetupSystems.CharactersSetup);
        _arena.Tick();
        Assert.True(game->SetupSystems.CharactersSetup);
        _arena.Tick();
        Assert.Equal(GameState.Intro, game->State);
        Assert.Single(_arena.Raised<EventOnGameIntro>());

        _arena.Tick(49);
        Assert.Equal(GameState.Intro, game->State);
        _arena.Tick();
        Assert.Equal(GameState.Running, game->State);
        Assert.Single(_arena.Raised<EventOnGameStart>());
        Assert.Equal(1, frame.GetCharacter(game->AllPlayers[0])->CharacterStatus.Stats.XP);

        frame.Signals.OnGameEnded(Team.Red);
        frame.Signals.OnGameEnded(Team.Blue);
        Assert.Equal(GameState.Ended, game->State);
        Assert.Equal(Team.Red, Assert.Single(_arena.Raised<EventOnGameEnded>()).WinningTeam);
        var timer = game->GameTimer;
        _arena.Tick();
        Assert.Equal(timer, game->GameTimer);
    }

    [Fact]
    public void TheClockEndsADeathmatchWithoutAWinner()
    {
        _arena.Rules.GameDuration = 1;
        var frame = _arena.Play();
        frame.Global->GameController.GameType = GameType.Deathmatch;
        _arena.Tick(16);
        Assert.Equal(GameState.Running, frame.Global->GameController.State);
        _arena.Tick();
        Assert.Equal(Team.None, Assert.Single(_arena.Raised<EventOnGameEnded>()).WinningTeam);
    }

    [Fact]
    public void TheMindPlaysForWhoeverIsAwayAndGivesTheHeroBack()
    {
        _arena.AddPlayer(Team.Blue);
        _arena.Rules.PlayerAFKWarningTime = 2;
        _arena.Rules.PlayerAFKTimeout = 4;
        var frame = _arena.Play();
        var hero = frame.GetCharacter(frame.Global->GameController.AllPlayers[0]);

        // The tick in which play began already counted.
        _arena.Tick(31);
        Assert.False(hero->AICharacterStatus.IsAI);
        _arena.Tick();
        Assert.Equal(0, Assert.Single(_arena.Raised<EventOnPlayerAFKWarned>()).PlayerNum);
        Assert.True(hero->AICharacterStatus.IsAI);
        _arena.Tick(32);
        Assert.Single(_arena.Raised<EventOnPlayerAFKKicked>());
        Assert.True(hero->AICharacterStatus.IsAI);

        _arena.Inputs[0] = new() { TapPing = true };
        _arena.Tick();
        Assert.Single(_arena.Raised<EventOnPlayerAFKReturn>());
        Assert.False(hero->AICharacterStatus.IsAI);
    }

    [Fact]
    public void ADisabledSystemNeitherRunsNorHearsSignalsAndARollbackBringsItBack()
    {
        _arena.AddPlayer(Team.Blue);
        var frame = _arena.Play();
        var before = _arena.CreateFrame();
        before.CopyFrom(frame);
        var hero = frame.GetCharacter(frame.Global->GameController.AllPlayers[0]);
        frame.DisableSystem<UpgradeSystem>();
        frame.Signals.OnGrantUpgradePoints(hero->EntityRef, 5);
        Assert.Equal(1, hero->CharacterStatus.Stats.XP);

        frame.CopyFrom(before);
        frame.Signals.OnGrantUpgradePoints(hero->EntityRef, 5);
        Assert.Equal(6, hero->CharacterStatus.Stats.XP);
    }

    [Fact]
    public void WaitingForARespawnIsNotBeingAway()
    {
        _arena.AddPlayer(Team.Blue);
        _arena.Rules.PlayerAFKWarningTime = 2;
        var frame = _arena.Play();
        var hero = _arena.HeroOf(0);
        _arena.Hero.CharacterDeath(frame, hero, default, null);
        while (hero->CharacterStatus.IsDead)
            _arena.Tick();
        _arena.Tick(20);
        Assert.False(hero->AICharacterStatus.IsAI);
        _arena.Tick(20);
        Assert.True(hero->AICharacterStatus.IsAI);
    }
}
