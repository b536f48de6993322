using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Simulation.Tests.Characters;

public sealed unsafe class SpawningTests
{
    private readonly TestArena _arena = new();

    [Fact]
    public void BotsFillBothTeamsBehindTheHumans()
    {
        _arena.AddPlayer(Team.Red);
        var roster = new List<RuntimePlayer>(_arena.Config.aiPlayers!);
        foreach (var team in new[] { Team.Red, Team.Red, Team.Red, Team.Blue, Team.Blue, Team.Blue })
            roster.Add(new() { CharacterData = _arena.Hero, Team = team, actorID = -1 });
        _arena.Config.aiPlayers = [.. roster];
        _arena.Config.Players = [_arena.Config.Players![0], .. Enumerable.Range(0, 6).Select(_ => new RuntimePlayer())];
        _arena.Config.isAIEnabled = true;
        var frame = _arena.Play();

        var seats = new List<string>();
        for (var seat = 0; seat < 7; seat++)
        {
            var hero = frame.GetCharacter(frame.Global->GameController.AllPlayers[seat]);
            seats.Add(hero == null ? "-" : $"{hero->CharacterStatus.Team}{hero->CharacterStatus.SpawnNum}{(hero->AICharacterStatus.IsAI ? "" : "!")}");
        }
        // The third red bot finds its team full, yet its seat stays its own.
        Assert.Equal(["Red0!", "Red1", "Red2", "-", "Blue0", "Blue1", "Blue2"], seats);
    }

    [Fact]
    public void MoreHumansThanPlacesShareThemInTurn()
    {
        for (var i = 0; i < 4; i++)
            _arena.AddPlayer(Team.Blue);
        var frame = _arena.Play();
        var last = frame.GetCharacter(frame.Global->GameController.AllPlayers[3]);
        Assert.Equal(0, last->CharacterStatus.SpawnNum);
        Assert.Equal(_arena.Layout.BlueSpawnPointLocations[0].Position, last->AICharacterStatus.SpawnLocation);
    }

    [Fact]
    public void AdvantagesComeFromTheRosterOfWhoeverPlaysTheHero()
    {
        _arena.AddPlayer(Team.Blue).ProfileStatBoosts = new() { SpeedMod = 10, HealthMod = 100 };
        _arena.Config.aiPlayers = [new() { actorID = 1 }];
        var frame = _arena.Play();
        var hero = frame.GetCharacter(frame.Global->GameController.AllPlayers[0]);
        Assert.Equal(FP.FromRaw(360430), _arena.Hero.Speed(frame, hero));
        Assert.Equal(FP.FromRaw(13103600), hero->CharacterStatus.Health);
        hero->AICharacterStatus.IsAI = true;
        Assert.Equal(5, _arena.Hero.Speed(frame, hero));
    }

    /// <summary>In the last case somebody has left a seat in the other team without a hero.</summary>
    [Theory]
    [InlineData("Blue! Red Blue! Blue Red Red -")]
    [InlineData("Red! Red Red Blue Blue - -")]
    [InlineData("Blue! -Red Blue Blue Red Red Red")]
    public void EverySeatGetsItsOwnHeroWhateverStandsBeforeIt(string roster)
    {
        var seats = roster.Split(' ').Select((seat, i) => seat == "-" ? null! : new RuntimePlayer
        {
            CharacterData = seat[0] == '-' ? new CharacterDataLink() : _arena.Hero,
            Team = Enum.Parse<Team>(seat.Trim('-', '!')),
            actorID = seat.EndsWith('!') ? i + 1 : -1,
        }).ToArray();
        _arena.Config.aiPlayers = seats;
        _arena.Config.Players = [.. seats.Select(seat => seat?.actorID == -1 ? new() : seat!)];
        _arena.Config.isAIEnabled = true;
        var frame = _arena.Play();

        var found = Enumerable.Repeat("-", 7).ToArray();
        for (var all = frame.GetAllCharacters(); all.Next();)
        {
            var hero = all.Current;
            Assert.Equal(("-", (int)hero->Player), (found[hero->Player], hero->CharacterStatus.RuntimeIndex));
            found[hero->Player] = $"{hero->CharacterStatus.Team}{(hero->AICharacterStatus.IsAI ? "" : "!")}";
        }
        Assert.Equal(roster.Replace("-Red", "-"), string.Join(' ', found));
        Assert.Equal(_arena.Config.GetHashCode(), _arena.Config.GetHashCode());
    }
}
