using Thornmaw.Lockstep;
using Thornmaw.Simulation.Content;
using Thornmaw.Simulation.Tests.Content;
using Xunit;

namespace Thornmaw.Simulation.Tests.Ai;

/// <summary>A bot of Blue between humans who stand where they are put.</summary>
public sealed unsafe class TeamworkTests
{
    private const int Second = 60;
    private const int Seats = 6;
    private const int Bot = 0;
    private const int Friend = 2;

    private static readonly int[] Enemies = [1, 3, 5];

    private readonly Frame _frame;

    public TeamworkTests()
    {
        SimulationLog.OnException = failure => throw new InvalidOperationException("A system failed.", failure);
        AssetDatabase.Use(ContentLoader.Load(ShippedContentTests.Read("match")));
        RuntimePlayer[] seats =
        [
            .. Enumerable.Range(0, Seats).Select(static seat => new RuntimePlayer
            {
                CharacterData = new CharacterDataLink("carnotaurus"),
                Team = seat % 2 == 0 ? Team.Blue : Team.Red,
                actorID = seat == Bot ? -1 : seat,
            }),
        ];
        _frame = new Frame(SystemSetup.CreateSystems(), new RuntimeConfig
        {
            GameConfigData = AssetDatabase.Current.All.OfType<GameControllerData>().First(),
            Map = new MapLink("broken-canopy"),
            MapObjectivePointsData = new MapObjectivePointsDataLink("broken-canopy-layout"),
            Players = [new(), .. seats[1..]],
            aiPlayers = seats,
            isAIEnabled = true,
            SkipIntro = true,
        }, FP.One / Second);
        _frame.Start();
        Run(Second);
    }

    [Fact]
    public void ABotComesToAFriendWhoFights()
    {
        Place(Bot, new(-24, 6));
        Place(Friend, new(0, 3));
        Place(Enemies[0], new(6, 3));
        Run(4 * Second);
        Assert.True(DistanceTo(Friend) < 12, $"It is still {DistanceTo(Friend)} away.");
    }

    [Theory]
    [InlineData(1, true)]
    [InlineData(2, false)]
    public void ABotFightsOneAloneButNotTwo(int enemies, bool isFighting)
    {
        Place(Bot, new(-8, 3));
        for (var i = 0; i < enemies; i++)
            Place(Enemies[i], new(4, 3 * i));
        Run(2 * Second);
        Assert.Equal(isFighting, DistanceTo(Enemies[0]) < 6);
    }

    [Fact]
    public void AWonFightIsFollowedByAnAttackOnTheStructureThatIsNext()
    {
        var bot = HeroOf(Bot);
        bot->CharacterStatus.Stats.Level = 6;
        Place(Bot, new(28, 1));
        Place(Friend, new(26, 3));
        foreach (var enemy in Enemies)
            HeroOf(enemy)->CharacterData.CharacterDeath(_frame, HeroOf(enemy), bot->EntityRef, null);
        Run(Second);
        Assert.Equal(_frame.Global->ObjectiveController.RedShieldGen.Ref, bot->Target.Ref);
    }

    private void Place(int seat, FPVector2 position)
    {
        HeroOf(seat)->Transform2D.Position = position;
        HeroOf(seat)->DynamicBody.Velocity = default;
    }

    private FP DistanceTo(int seat) => FPVector2.Distance(HeroOf(Bot)->Transform2D.Position, HeroOf(seat)->Transform2D.Position);

    private Character* HeroOf(int seat) => _frame.GetCharacter(_frame.Global->GameController.AllPlayers[seat]);

    private void Run(int ticks)
    {
        for (var tick = 0; tick < ticks; tick++)
        {
            _frame.ReleaseEvents();
            _frame.Number++;
            for (var seat = 1; seat < Seats; seat++)
                _frame.SetPlayerInput(seat, new Input { TapPing = tick % 2 == 0 });
            _frame.Simulate();
        }
    }
}
